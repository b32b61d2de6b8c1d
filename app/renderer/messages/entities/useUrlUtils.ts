/*
 * Hands every caller the same object of URL helpers, whose identity never changes.
 */
import { getAllUrlsFromTextAndEntities, getLinkEntitiesFromText, isTLDSValid, normalizeHref } from '../../core/helpers';

const URL_UTILS = { isTLDSValid, normalizeHref, getLinkEntitiesFromText, getAllUrlsFromTextAndEntities };

export const useUrlUtils = () => URL_UTILS;
