/*
 * Takes in what the server says about itself and answers questions about it from the shared
 * `state`. Lists of system and feature entries are split into attributes by name, and a few facts
 * also go to local storage, so that they can be asked for before the server has spoken again.
 * `forgetServer` undoes both kinds, in memory and in storage, and has to run before another
 * server's answers arrive.
 */
import { APP_EVENTS, channel } from '../bus';
import { LocalStorageIsSingleOrg, LocalStorageOmbraModules } from '../consts';
import { localStorageManager } from '../storage';
import { AppStateModel } from './AppStateModel';
import type { FeatureEntry, ServerInstance, SuiteModule, SuiteSettings, SystemInfoEntry } from './records';
import { serverTime } from './serverTime';
import { readVeskoConfig, resetVeskoConfig, storeVeskoConfig, type VeskoConfig, type VeskoInfo } from './veskoConfig';

/** The half of the app state that the server dictates: its versions, its features, the suite and the conference service. */
export class ServerFacts {
  state = new AppStateModel();

  /**
   * Anything but a list clears the earlier one, unlike in `setFeaturesInfo`, which then keeps what
   * it had.
   */
  setSystemInfo(list: SystemInfoEntry[] | undefined): void {
    this.state.set('systemInfo', Array.isArray(list) ? list : undefined);
  }

  /** "ss" is the messaging server itself. */
  getSpecifiedSystemInfo(name = 'ss'): ServerInstance[] | undefined {
    return this.state.get('systemInfo')?.find((entry) => entry?.name === name)?.instanceList;
  }

  /**
   * A list is taken as the whole truth: a feature it lacks is set to undefined, not left as it
   * was.
   */
  setFeaturesInfo(list: FeatureEntry[] | undefined): void {
    if (!Array.isArray(list)) return;
    const feature = (name: string) => list.find((entry) => entry?.name === name);
    this.setTelephony(feature('telephony'));
    this.setNerloDocuments(feature('nerlo-documents'));
    this.setSingleOrgInfo(feature('singleorg'));
    this.setNerloOauth2Info(feature('nerlo-oauth2'));
    this.setIsHideInternalLoginInfo(feature('hide-internal-login'));
  }

  /** What one server said must not open the gates for the next, nor lend it its suite or its relay credentials. */
  forgetServer(): void {
    this.setSystemInfo(undefined);
    // An empty list counts as an answer without features, so every setter gets undefined and the
    // stored single-organisation record goes too.
    this.setFeaturesInfo([]);
    this.state.unset('nerloModules');
    localStorageManager.del(LocalStorageOmbraModules);
    resetVeskoConfig();
    serverTime.forget();
  }

  setTelephony(telephony: FeatureEntry | undefined): void {
    this.state.get('dialerInfo').set({ telephony });
  }

  getTelephony(): FeatureEntry | null | undefined {
    return this.state.get('dialerInfo').get('telephony');
  }

  /**
   * Needs both flags: `{ available: 1, enabled: 0 }` gives false, and so does an entry without
   * `available`.
   */
  hasTelephony(): boolean {
    const telephony = this.getTelephony();
    return Boolean(telephony?.available && telephony.enabled);
  }

  /** Not before the server has said so. */
  isTelephonyOff(): boolean {
    // While nothing is known, this and `hasTelephony` are both false, so neither is simply the
    // opposite of the other.
    return Boolean(this.getTelephony()) && !this.hasTelephony();
  }

  setSingleOrgInfo(entry: FeatureEntry | undefined): void {
    this.state.set('singleorg', entry);
    if (entry) localStorageManager.setAsJson(LocalStorageIsSingleOrg, entry);
    else localStorageManager.del(LocalStorageIsSingleOrg);
  }

  /**
   * The state wins. The stored record answers after a start or a logout, when the state is empty.
   */
  getSingleOrgInfo(): Partial<FeatureEntry> | undefined {
    return this.state.get('singleorg') ?? localStorageManager.getRecord<FeatureEntry>(LocalStorageIsSingleOrg);
  }

  setNerloOauth2Info(entry: FeatureEntry | undefined): void {
    this.state.set('nerloOauth2', entry);
  }

  getNerloOauth2Info(): FeatureEntry | undefined {
    return this.state.get('nerloOauth2');
  }

  setIsHideInternalLoginInfo(entry: FeatureEntry | undefined): void {
    this.state.set('isHideInternalLogin', entry);
  }

  getIsHideInternalLoginInfo(): FeatureEntry | undefined {
    return this.state.get('isHideInternalLogin');
  }

  setNerloDocuments(entry: FeatureEntry | undefined): void {
    this.state.set('nerloDocuments', entry);
  }

  getNerloDocuments(): FeatureEntry | undefined {
    return this.state.get('nerloDocuments');
  }

  /**
   * Settings without a list of modules change nothing, so the modules known before stay.
   */
  setNerloModules(settings: SuiteSettings | undefined): void {
    const modules = settings?.ModuleSettings?.ModuleUrls;
    if (!Array.isArray(modules)) return;
    localStorageManager.setAsJson(LocalStorageOmbraModules, modules);
    this.state.set('nerloModules', modules);
    // Comes last, so that listeners find the modules in the state and in storage already.
    channel('app-channel').trigger(APP_EVENTS.APP_NERLO_MODULES);
  }

  /** As the server last said: at a start it has not spoken yet. */
  hadNerloModules(): boolean {
    return Boolean(localStorageManager.get(LocalStorageOmbraModules));
  }

  getNerloModules(): SuiteModule[] | undefined {
    return this.state.get('nerloModules');
  }

  updateVeskoConfig(info: VeskoInfo): void {
    storeVeskoConfig(info);
  }

  getVeskoConfig(): VeskoConfig {
    return readVeskoConfig();
  }
}
