import { execFileSync } from 'node:child_process';
import { cpSync, mkdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { FEED_ADDRESS_FILE } from '../../app/main/services/updates/release';
import { LAUNCHER_FILE, PACKAGE_RECORD_FILE } from '../../app/main/shell/config/packageRecord';
import project from '../../package.json';
import type { BuildConstants } from '../build/buildConstants';
import { unbundledPackages } from '../build/bundles';
import { findNodeLicence } from '../setup/nodeLicence.mjs';
import { copyPackages } from './copyPackages';
import { licenceTexts } from './licences';

interface PackageFacts {
  /** The application as the build has made it. */
  builtFolder: string;
  constants: BuildConstants;
  architecture: string;
  feedAddress: string;
}

const { name, productName, description } = project;
const HOME = `opt/${name}`;

/** Finds its folder through any link, so the package also runs below another root. */
const LAUNCHER = `#!/bin/sh
here=$(dirname "$(readlink -f "$0")")
exec "$here/node" "$here/app/main.js" "$@"
`;

/** This is the whole registration, that of the link scheme too. */
const DESKTOP_ENTRY = `[Desktop Entry]
Type=Application
Name=${productName}
Comment=${description}
Comment[ru]=Мессенджер для организаций
Exec=${name} %u
Icon=${name}
Terminal=false
Categories=Network;InstantMessaging;
MimeType=x-scheme-handler/${name};
StartupWMClass=${productName}
`;

/** Fills `root` with every file of the package, each where it will lie on the user's system. */
export async function layOutPackage(root: string, facts: PackageFacts): Promise<void> {
  const place = (path: string) => {
    mkdirSync(dirname(join(root, path)), { recursive: true });
    return join(root, path);
  };
  const appFolder = place(`${HOME}/app`);
  layOutApplication(appFolder, facts.builtFolder);
  copyNode(join(root, HOME));
  writeFileSync(place(`${HOME}/${FEED_ADDRESS_FILE}`), `url: ${facts.feedAddress}\n`);
  writeFileSync(place(`${HOME}/${LAUNCHER_FILE}`), LAUNCHER, { mode: 0o755 });
  symlinkSync(`../../${HOME}/${LAUNCHER_FILE}`, place(`usr/bin/${name}`));
  writeFileSync(place(`usr/share/doc/${name}/copyright`), licenceTexts());
  writeFileSync(place(`usr/share/applications/${name}.desktop`), DESKTOP_ENTRY);
  for (const size of [64, 256]) {
    const icon = place(`usr/share/icons/hicolor/${size}x${size}/apps/${name}.png`);
    cpSync(join(appFolder, `assets/logos/default-${size}.png`), icon);
  }
  const sizeKb = Number.parseInt(execFileSync('du', ['-sk', '--apparent-size', root]).toString(), 10);
  writeFileSync(place('DEBIAN/control'), controlFile(facts, sizeKb));
  // Copies keep the modes that they had in the checkout.
  execFileSync('chmod', ['-R', 'u=rwX,go=rX', root]);
}

function layOutApplication(folder: string, builtFolder: string): void {
  // Nothing reads the maps there, and they tell the paths of the machine that built.
  const isShipped = (path: string) => !/^\.|^node_modules$|\.js\.map$/.test(basename(path));
  cpSync(builtFolder, folder, { recursive: true, filter: (path) => path === builtFolder || isShipped(path) });
  copyPackages(unbundledPackages, folder);
  const record = join(folder, PACKAGE_RECORD_FILE);
  writeFileSync(record, JSON.stringify({ ...JSON.parse(readFileSync(record, 'utf8')), packaged: true }, null, 2));
}

/** The Node.js that runs this command goes along: that of Debian 12 is too old. */
function copyNode(folder: string): void {
  cpSync(process.execPath, join(folder, 'node'));
  cpSync(findNodeLicence() as string, join(folder, 'LICENSE.node'));
}

function controlFile({ constants, architecture }: PackageFacts, sizeKb: number): string {
  return `Package: ${name}
Version: ${constants.record.version}
Architecture: ${architecture}
Maintainer: ${productName} <${constants.settings.techSupportMail}>
Installed-Size: ${sizeKb}
Depends: chromium (>= 142), libc6, libstdc++6, xdg-utils, pkexec
Recommends: zenity | kdialog
Section: net
Priority: optional
Description: ${description}
`;
}
