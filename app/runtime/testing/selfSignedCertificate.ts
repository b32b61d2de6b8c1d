import { execFileSync } from 'node:child_process';

/** A fresh key and a certificate for the loopback address that no system trusts. */
export function selfSignedCertificate(): { key: string; cert: string } {
  const command = 'req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -keyout - -days 2 -subj /CN=Home-made';
  const names = ['-addext', 'subjectAltName=IP:127.0.0.1,DNS:localhost'];
  // The text holds both; each reader takes the block that it knows.
  const text = execFileSync('openssl', [...command.split(' '), ...names], { stdio: 'pipe' }).toString();
  return { key: text, cert: text };
}
