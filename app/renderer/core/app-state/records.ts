import type Backbone from 'backbone';
import type { DocumentSettingsDto, Language } from '../../../shared/records';
import type { RegionalRecord } from '../formats';

interface InfoPanelState {
  closed: boolean;
  darkTheme: boolean;
  skipConferenceRate: boolean;
}

export interface ServerInstance {
  status: string;
  version: string;
}

export interface SystemInfoEntry {
  name: string;
  instanceList: ServerInstance[];
}

export interface FeatureEntry {
  name: string;
  enabled?: number | boolean;
  available?: number | boolean;
  attributes?: Record<string, unknown>;
}

export type SuiteModule = DocumentSettingsDto['ModuleSettings']['ModuleUrls'][number];

export interface SuiteSettings {
  ModuleSettings?: { ModuleUrls?: SuiteModule[] };
}

interface DialerInfo {
  telephony?: FeatureEntry | null;
  available: boolean | null;
}

export interface CorporateSignInResult {
  isSuccess: boolean | null;
}

/** Until the server has confirmed a message, its sender and `localID` name it. */
interface MessageName {
  _id?: string | null;
  localID?: string | null;
  userID?: string | null;
  created?: number | null;
}

/** The message at which the next chat opens: its id, its record or its model. */
export type MessageToGo = string | MessageName | Backbone.Model;

export interface AppStateAttributes {
  infoPanel: Backbone.Model<InfoPanelState>;
  localTimeAndDateFormat: Backbone.Model<RegionalRecord>;
  dialerInfo: Backbone.Model<DialerInfo>;
  oAuthNerloOmbra?: CorporateSignInResult;
  lang?: Language;
  chat?: Backbone.Model;
  chatID?: string;
  currentContainer?: unknown;
  deletedChatID?: string;
  messageToGoId?: MessageToGo | null;
  /** The call window asked to be docked while another page was shown. */
  modalConference?: boolean;
  systemInfo?: SystemInfoEntry[];
  singleorg?: FeatureEntry;
  nerloOauth2?: FeatureEntry;
  isHideInternalLogin?: FeatureEntry;
  nerloDocuments?: FeatureEntry;
  nerloModules?: SuiteModule[];
  /** Seconds of the sign-in lock, carried from one sign-in page to the next. */
  blockAuthInterval?: number;
}
