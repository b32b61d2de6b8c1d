import type Backbone from 'backbone';
import type { ComponentType } from 'react';
import type { Store } from '../../shared/stores';
import { PhoneDialerView } from '../calls';
import { SuperAppTab } from '../documents';
import { GroupSettingsModalLoader } from '../groups';
import { AudioPlayer, GroupMediaAudioService } from '../media';
import { MessageSearchStore, SearchDialogMessageInput } from '../message-search';
import { UserProfileModalView } from '../profile';
import { SettingsMainView } from '../settings';

type ViewClass<Options, Members = unknown> = new (options: Options) => Backbone.View<undefined> & Members;

/**
 * The places that the frame keeps for features. Where a part is absent, the frame draws no control for it,
 * so a feature comes and goes with its line in `featureParts`.
 */
export interface FeatureParts {
  GroupSettingsModalView?: ViewClass<{ isCreate: boolean }, { isRendered?: boolean }>;
  UserProfileModalView?: ViewClass<{ userID: string }>;
  SettingsMainView?: ViewClass<{ isSingleSetting?: boolean; active?: string }>;
  PhoneDialerView?: ViewClass<{ el: JQuery }>;
  SuperAppTab?: ComponentType;
  AudioPlayer?: ComponentType;
  GroupMediaAudioService?: { init(): void; destroy(): void };
  SearchDialogMessageInput?: ComponentType;
  MessageSearchStore?: Pick<Store<{ isInitialized: boolean }>, 'getState' | 'subscribe'>;
  CallManager?: { handleLanguageChange(): void; handleUserLogout(): void };
}

export const featureParts: FeatureParts = {
  UserProfileModalView,
  GroupSettingsModalView: GroupSettingsModalLoader,
  SettingsMainView,
  PhoneDialerView,
  MessageSearchStore,
  SearchDialogMessageInput,
  SuperAppTab,
  AudioPlayer,
  GroupMediaAudioService,
};
