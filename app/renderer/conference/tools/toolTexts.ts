/*
 * Works out the tooltip of a conference tool. getToolsTooltipValue picks the tool's function from
 * TEXTS and calls it with the facts; that function chooses a localization key and returns the
 * localized text. Nothing is remembered between calls, so a tooltip follows a changed state only
 * when it is asked for again.
 */
import type { ConferenceStateAttributes } from '../../call-engine';
import { deviceToolText } from '../../calls';
import { NETWORK_QUALITY } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { placementTexts } from './placementTexts';

export interface ToolFacts extends ConferenceStateAttributes {
  permissions?: { camera: boolean; microphone: boolean };
  networkQuality?: number;
  /** Whoever may not record only learns that others do. */
  canRecord?: boolean;
}

/**
 * BAD has no entry. It, a number not listed and a missing networkQuality all end at
 * 'network-quality-bad' in the quality text.
 */
const QUALITY_WORDS: Partial<Record<number, string>> = {
  [NETWORK_QUALITY.GOOD]: 'network-quality-good',
  [NETWORK_QUALITY.AVERAGE]: 'network-quality-average',
  [NETWORK_QUALITY.NO_CONNECTION]: 'no-connection',
};

const text = (key: string) => localizationManager.get(key);
/**
 * Puts the prefix before either ending, so a key without it, such as 'hand-raising', has to go
 * through text instead.
 */
const choose = (condition: unknown, whenSo: string, otherwise: string) =>
  text(`conference-tools-tooltip-${condition ? whenSo : otherwise}`);

function sharingText({ screenSharingParticipants, isScreenShared, isScreenOpening }: ToolFacts): string {
  // A list with somebody in it wins over the user's own sharing; an empty or absent one falls
  // through.
  if (screenSharingParticipants?.length) return text('conference-tools-tooltip-streaming');
  return choose(isScreenShared || isScreenOpening, 'stop-screen-sharing', 'start-screen-sharing');
}

const TEXTS = {
  // Permissions that are not known count as refused, whatever the state of the camera says.
  camera: ({ permissions, camera }) =>
    permissions?.camera ? deviceToolText('camera', Boolean(camera)) : text('access-tooltip-camera'),
  microphone: ({ permissions, microphone }) =>
    permissions?.microphone ? deviceToolText('microphone', Boolean(microphone)) : text('access-tooltip-microphone'),
  speaker: ({ speaker }) => deviceToolText('speaker', Boolean(speaker)),
  screenShared: sharingText,
  recording: ({ isRecording, canRecord }) =>
    canRecord
      ? choose(isRecording, 'disable-recording', 'enable-recording')
      : text('conference-connect-recorded-popup-title'),
  expand: ({ fullScreen }) =>
    fullScreen ? text('conference-tools-tooltip-minimize-window') : placementTexts().t('expand'),
  // Only when modal and fullScreen are both falsy does it read 'unpin-window'.
  pin: ({ modal, fullScreen }) => choose(modal || fullScreen, 'pin-window', 'unpin-window'),
  mosaic: ({ isMosaicVideo }) => choose(isMosaicVideo, 'expand-full-video', 'expand-mosaic-video'),
  fullScreen: ({ isFullVideo }) =>
    text(isFullVideo ? 'conference-roll-up' : 'conference-tools-tooltip-expand-full-screen'),
  handRaising: ({ isHandRaised }) => text(isHandRaised ? 'hand-put-down' : 'hand-raising'),
  remoteControl: () => text('remote-control-return'),
  quality: ({ networkQuality }) =>
    `${text('network-quality')}: ${text(QUALITY_WORDS[networkQuality ?? NETWORK_QUALITY.BAD] ?? 'network-quality-bad')}`,
} satisfies Record<string, (facts: ToolFacts) => string>;

/**
 * Taken from the keys of TEXTS, so a new entry there is at once a valid tool.
 */
export type ToolId = keyof typeof TEXTS;

/** Names what a click will do, and why it can do nothing. */
export function getToolsTooltipValue(tool: ToolId, facts: ToolFacts): string {
  return TEXTS[tool](facts);
}
