/*
 * Gives React components the kind, the dialable check and the formatted text of one phone,
 * computed together.
 */
import { useMemo } from 'react';
import { formatPhoneNumber } from '../../core/helpers';
import { isDialable } from './callPhoneNumber';
import { firstKindOf, PHONE_DESCRIPTIONS } from './kinds';

export function usePhoneValidity(metaTypes: readonly string[], phone: string) {
  // `metaTypes` is compared by identity: an equal array built anew on each render would have the
  // result computed again.
  return useMemo(
    () => ({
      metaType: firstKindOf(metaTypes, PHONE_DESCRIPTIONS),
      isNotCityPhone: isDialable(phone),
      parsePhoneNumber: formatPhoneNumber(phone),
    }),
    [metaTypes, phone],
  );
}
