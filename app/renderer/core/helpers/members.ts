export {
  checkUrl,
  getUrlParameter,
  getUrlParameters,
  isTLDSValid,
  isUriContainsPhoto,
  normalizeHref,
} from './addresses';
export { formatUrl, htmlStringToTextWithUrls, linkify } from './anchors';
export * from './applyFormatting';
export * from './asyncScrollIntoView';
export * from './avatarAddress';
export * from './chatTexts';
export * from './checkAvailabilityItemInContextMenu';
export * from './collectEntitiesFromHtml';
export * from './colors';
export * from './compareAvailabilityFeatures';
export * from './createMailForm';
export * from './cutText';
export * from './dates';
export * from './deepCopy';
export * from './doInSlices';
export * from './durations';
export {
  getAllUrlsFromTextAndEntities,
  getEntityHref,
  getHashTagsInText,
  getLinkEntitiesFromText,
  isUrlsInEntities,
  type TextEntity,
  withoutRepeats,
} from './entities';
export { escapeHtml, escapeRegExp, parseMarkup, unescapeHtml } from './escaping';
export * from './files';
export * from './getArrowTooltipOffsetX';
export * from './getDiagnosticReport';
export * from './getInvitationByLinkText';
export { honestLinkTexts, honestPageText, trueAddress, withTrueAddresses } from './honestLinks';
export * from './identifiers';
export * from './isVersionAtLeast';
export * from './linkPreviews';
export { isMention, withMentionNames } from './mentionNames';
export * from './navigateToChats';
export * from './networkQuality';
export * from './pageActions';
export * from './parseVcard';
export * from './phones';
export * from './plainText';
export * from './presence';
export * from './random';
export * from './roles';
export * from './roomUpdates';
export * from './safeHref';
export * from './searchHit';
export * from './strip';
export * from './suite';
export { cutIntoRuns, entitiesToDraw, inBlocks, type TextRun, toTextNodes } from './textRuns';
