/*
 * Merges the four Russian parts; the declared type checks that the whole matches the English
 * dictionary key for key.
 */
import type { englishDictionary } from '../english';
import { joinParts, type TranslationOf } from '../entry';
import { russianAToC } from './aToC';
import { russianDToI } from './dToI';
import { russianJToR } from './jToR';
import { russianSToZ } from './sToZ';

export const russianDictionary: TranslationOf<typeof englishDictionary> = joinParts(
  russianAToC,
  russianDToI,
  russianJToR,
  russianSToZ,
);
