/*
 * Turns the version of the server into one boolean for each gated feature and keeps these flags
 * beside the server info they came from. `init` takes in an answer and `reset` goes back to the
 * state before any. Readers may compare the flags by reference, because `init` keeps the old
 * object when no flag has changed.
 */
import _ from 'underscore';
import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import { MIN_SERVER_VERSION as GATE } from '../../core/consts';
import { isVersionAtLeast } from '../../core/helpers';
import type { ServerInfo } from './schemas';

/**
 * The type of the flags is made from these keys, so a new entry here adds its flag both to the
 * type and to what `flagsOf` computes.
 */
const GATE_OF_FLAG = {
  isSignInEmailAccessAvailable: GATE.SIGN_IN_EMAIL_ACCESS,
  isSafeAccessAvailable: GATE.SAFE_ACCESS,
  isMobileOnlyAccessAvailable: GATE.MOBILE_ONLY_ACCESS,
  isGuestAccessForbiddenAvailable: GATE.GUEST_ACCESS_FORBIDDEN,
  isSmartLinkAvailable: GATE.SMART_LINK,
  isConferenceStatisticsAvailable: GATE.CONFERENCE_STATISTICS,
  isReactionsAvailable: GATE.REACTIONS,
  isGuestsDetectedAvailable: GATE.GUESTS_DETECTED,
  isLoadMassageBothDirectionsAvailable: GATE.LOAD_MASSAGE_BOTH_DIRECTIONS,
  isRemoveGroupUniformAvailable: GATE.REMOVE_GROUP_UNIFORM,
  isSupportSearchMessagesInDialogAvailable: GATE.SUPPORT_SEARCH_MESSAGES_IN_DIALOG,
  isNewLoadUserAvailable: GATE.NEW_LOAD_USER,
  isPinMessageAvailable: GATE.PIN_MESSAGE,
  isShowHandRaisedUserToAllAvailable: GATE.SHOW_HAND_RAISED_USER_TO_ALL,
};

export type FeaturesAvailability = Record<keyof typeof GATE_OF_FLAG, boolean>;

interface AvailabilityFeaturesState {
  serverInfo: ServerInfo | null;
  featuresAvailability: FeaturesAvailability;
  init(serverInfo: ServerInfo): void;
  reset(): void;
}

function flagsOf(version?: string): FeaturesAvailability {
  return _.mapObject(GATE_OF_FLAG, (gate) => isVersionAtLeast(version, gate));
}

/**
 * Built once, so two resets in a row set the very same flags object.
 */
const EMPTY = { serverInfo: null, featuresAvailability: flagsOf() };

export const AvailabilityFeaturesStore = createSelectorsModule(
  createStoreModule<AvailabilityFeaturesState>(
    (set, get) => ({
      ...EMPTY,
      init(serverInfo) {
        // A reset puts null here, so the same answer is taken in again after one.
        if (_.isEqual(serverInfo, get().serverInfo)) return;
        const flags = flagsOf(serverInfo.version);
        const { featuresAvailability } = get();
        // The same object for the same flags, so that their readers are not woken.
        set({
          serverInfo,
          featuresAvailability: _.isEqual(flags, featuresAvailability) ? featuresAvailability : flags,
        });
      },
      reset: () => set(EMPTY),
    }),
    { name: 'AvailabilityFeaturesStore' },
  ),
);
