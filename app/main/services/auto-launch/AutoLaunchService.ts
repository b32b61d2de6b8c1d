import { injectable } from '../../shell/container';

/** Launch at log-in is not built yet: no entry exists, so every start is a manual one. */
@injectable()
export class AutoLaunchService {
  readonly wasManuallyLaunched: boolean = true;
}
