import type { AppWindow, DesktopRuntime, Display, Image, Rect } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { TemporaryStorage } from '../../../shared/records';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../container';
import { loggable } from '../logging/loggable';
import type { CertificateStorageService } from '../secrets/CertificateStorageService';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import type { TemporaryStorageService } from '../settings/TemporaryStorageService';
import { withinTime } from '../timing/withinTime';
import { tellPlainly } from '../windows/tellPlainly';

const SHORTEST_RUN_S = 60;
/** A relaunch shows its window, and does not follow the same link again. */
const FOR_ONE_START = /^(--hidden$|nerlo-cordo:)/i;
const SIGN_OUT_LIMIT_MS = 2000;
const WARNING_LIMIT_MS = 2000;

/** The few facts about the running application that many services share, and the actions that end it. */
@injectable()
export class ApplicationStateService {
  @lazyInject(TYPES.ApplicationStateMediator)
  private readonly applicationStateMediator!: HostServices['ApplicationStateMediator'];
  @lazyInject(TYPES.I18n) private readonly translations!: HostServices['I18n'];
  @lazyInject(TYPES.WindowManagementService) private readonly windows!: HostServices['WindowManagementService'];
  /** As the messenger page tells: its microphone may be live. */
  isInCall = false;
  private mainWindow?: AppWindow;
  private readonly waitingForWindow: ((window: AppWindow) => void)[] = [];
  private mainWindowIcon: Image = { png: new Uint8Array() };
  private isUserLoggedIn = false;
  private isAskingToReset = false;
  /** Whoever signed in last since the start, and where. */
  private lastPerson?: string;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.TemporaryStorage) private readonly temporaryValues: TemporaryStorageService,
    @inject(TYPES.CertificateStorageService) private readonly certificates: CertificateStorageService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  async getPartition(): Promise<string> {
    return `persist:${this.settings.get('APP_SERVER_ADDRESS')}`;
  }

  /** The suite's logins outlast a sign-out, for the same person. Anybody else would work there under their name. */
  async handPartitionTo(userId: string): Promise<void> {
    const partition = await this.getPartition();
    const person = `${partition} ${userId}`;
    // Emptying a partition ends its windows, but those of another server keep theirs.
    if (this.lastPerson && this.lastPerson !== person) this.windows.closeExternalWindows();
    this.lastPerson = person;
    const lastUserId = this.settings.get('APP_PARTITION_USERS')[partition];
    if (lastUserId === userId) return;
    if (lastUserId) await this.clearPartition(partition);
    this.settings.set('APP_PARTITION_USERS', { ...this.settings.get('APP_PARTITION_USERS'), [partition]: userId });
  }

  get savedBounds(): Rect {
    return {
      x: this.settings.get('APP_POSITION_X') ?? 0,
      y: this.settings.get('APP_POSITION_Y') ?? 0,
      width: this.settings.get('APP_WIDTH'),
      height: this.settings.get('APP_HEIGHT'),
    };
  }

  get activeDisplay(): Display {
    return this.runtime.displays.matching(this.savedBounds);
  }

  get activeWorkingArea(): Rect {
    return this.activeDisplay.workArea;
  }

  getMainWindow(): AppWindow {
    if (!this.mainWindow) throw new Error('You must set main browser window');
    return this.mainWindow;
  }

  /** For events that may come before the window and then do nothing towards it. */
  findMainWindow(): AppWindow | undefined {
    return this.mainWindow;
  }

  @loggable
  setMainWindow(window: AppWindow): void {
    this.mainWindow = window;
    for (const use of this.waitingForWindow.splice(0)) use(window);
  }

  /** At once, or as soon as there is one. */
  withMainWindow(use: (window: AppWindow) => void): void {
    if (this.mainWindow) use(this.mainWindow);
    else this.waitingForWindow.push(use);
  }

  getMainWindowIcon(): Image {
    return this.mainWindowIcon;
  }

  @loggable
  setMainWindowIcon(icon: Image): void {
    this.getMainWindow().setIcon(icon);
    this.mainWindowIcon = icon;
  }

  getIsUserLoggedIn(): boolean {
    return this.isUserLoggedIn;
  }

  @loggable({ withArguments: true })
  setIsUserLoggedIn(isLoggedIn: boolean): void {
    this.isUserLoggedIn = isLoggedIn;
    if (isLoggedIn) this.applicationStateMediator.emitUserLoggedIn();
    else this.applicationStateMediator.emitUserLoggedOut();
  }

  /** What a reset would take of what people have written. Only the page knows, and one that hangs is not waited for. */
  getResetWarning(): Promise<string> {
    const warning = this.applicationStateMediator.askResetWarning(this.getMainWindow().contents);
    return withinTime(warning, WARNING_LIMIT_MS, 'The page has not told what a reset would take').catch((error) => {
      this.logger.warn(error.message);
      return '';
    });
  }

  @loggable
  async handleResetApplicationDataToDefaultAndRelaunch(): Promise<void> {
    // The settings are about to forget whose these are.
    await Promise.all(Object.keys(this.settings.get('APP_PARTITION_USERS')).map((each) => this.clearPartition(each)));
    this.settings.clear();
    this.temporaryValues.clear();
    this.certificates.clearTrustedCertificates();
    await this.getMainWindow().contents.session.clearData();
    await this.handleApplicationRelaunch();
  }

  /** For a credential store that refused or failed while the page holds data that only its key opens. */
  @loggable
  async askToQuitOrReset(): Promise<void> {
    // A reload of the empty page would ask a second time.
    if (this.isAskingToReset) return;
    this.isAskingToReset = true;
    const text = (name: string) => this.translations.i18n.t(`credential-store-closed-${name}`);
    const [QUIT, RESET] = [0, 1];
    const answer = await this.runtime.dialogs
      .message({
        parent: this.mainWindow,
        kind: 'warning',
        title: text('title'),
        message: text('message'),
        detail: text('detail'),
        buttons: [text('quit'), text('reset')],
        defaultButton: QUIT,
        cancelButton: QUIT,
      })
      .catch((error) => this.logger.error('The question about the credential store failed', error));
    await (answer === RESET ? this.handleResetApplicationDataToDefaultAndRelaunch() : this.handleApplicationQuit());
  }

  @loggable
  handleApplicationRelaunch(): Promise<void> {
    this.startAgainAtTheEnd();
    return this.handleApplicationQuit();
  }

  /** The program ends with its engine, and comes back once: an engine that ends soon after its start would do so for ever. */
  @loggable
  handleEngineLost(): void {
    if (process.uptime() < SHORTEST_RUN_S) return void tellPlainly('start-failed', 'Chromium has ended.');
    this.startAgainAsItWas();
  }

  startAgainAsItWas(): void {
    this.startAgainAtTheEnd(this.mainWindow?.state.isVisible ? [] : ['--hidden']);
  }

  private startAgainAtTheEnd(newArgs: string[] = []): void {
    const { app } = this.runtime;
    app.relaunchAfterQuit([...app.args.filter((arg) => !FOR_ONE_START.test(arg)), ...newArgs]);
  }

  @loggable
  handleApplicationQuit(): Promise<void> {
    this.temporaryValues.set(TemporaryStorage.IS_APP_NEED_CLOSE, true);
    return this.runtime.app.quit();
  }

  @loggable
  async handleClearCurrentSession(): Promise<void> {
    try {
      const partition = await this.getPartition();
      await this.signOutPage();
      await this.clearPartition(partition);
    } catch (error) {
      this.logger.error(`Failed to clear current session: ${error}`);
      throw error;
    }
  }

  private async clearPartition(partition: string): Promise<void> {
    const session = this.runtime.sessions.partition(partition);
    await Promise.all([session.clearData(), session.clearCache()]);
    this.logger.info(`Session data has been cleared for partition: ${partition}`);
  }

  /** A relaunch that overtook the page would find the user still signed in. A page that hangs is not waited for. */
  private async signOutPage(): Promise<void> {
    const signedOut = this.isUserLoggedIn && this.applicationStateMediator.whenUserLoggedOut();
    this.applicationStateMediator.emitLogout(this.getMainWindow().contents);
    if (!signedOut) return;
    await withinTime(signedOut, SIGN_OUT_LIMIT_MS, 'The page has not confirmed its sign-out').catch((error) =>
      this.logger.warn(error.message),
    );
  }
}
