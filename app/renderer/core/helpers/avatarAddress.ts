import { config } from '../config';

/** `path` lies below the server's address for pictures: "user/NAME". */
export function avatarAddress(path: string): string {
  return `${config.APIEndpoint}/avatar/${path.split('/').map(encodeURIComponent).join('/')}`;
}
