import type { Logger } from '../../../shared/logging';
import { loggable } from '../../shell/logging/loggable';
import { type runCommand, ServiceController } from './ServiceController';

/** Names go into command lines as they are: they come from the host's own code, never from outside. */
export class WindowsServiceController extends ServiceController {
  static getStatusCommand = (name: string) => `sc query ${name}`;
  static getStartCommand = (name: string) => `sc start ${name}`;
  static getStopCommand = (name: string) => `sc stop ${name}`;
  static getRestartCommand = (name: string) => `${this.getStopCommand(name)} && ${this.getStartCommand(name)}`;

  /** The elevated form. The system asks the user, and nobody waits for the command itself. */
  static wrap = (command: string) =>
    `powershell -Command "Start-Process cmd -Verb RunAs -ArgumentList '/c "${command}"' -WindowStyle Hidden"`;

  constructor(logger: Logger, run: typeof runCommand) {
    super(logger, run);
    logger.debug('Windows service controller has been initialized');
  }

  override status(name: string): Buffer | false {
    return this.executeCommand(WindowsServiceController.getStatusCommand(name));
  }

  @loggable({ withArguments: true })
  override start(name: string): void {
    if (this.isExists(name) && !this.isRunning(name)) this.elevate(WindowsServiceController.getStartCommand(name));
  }

  @loggable({ withArguments: true })
  override stop(name: string): void {
    if (this.isRunning(name)) this.elevate(WindowsServiceController.getStopCommand(name));
  }

  @loggable({ withArguments: true })
  override restart(name: string): void {
    if (this.isRunning(name)) this.elevate(WindowsServiceController.getRestartCommand(name));
    else this.start(name);
  }

  private elevate(command: string): void {
    this.executeCommand(WindowsServiceController.wrap(command));
  }
}
