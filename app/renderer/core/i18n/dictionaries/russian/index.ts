import type { englishDictionary } from '../english';
import type { TranslationOf } from '../entry';
import { russianAToC } from './aToC';
import { russianDToI } from './dToI';
import { russianJToR } from './jToR';
import { russianSToZ } from './sToZ';

export const russianDictionary: TranslationOf<typeof englishDictionary> = {
  ...russianAToC,
  ...russianDToI,
  ...russianJToR,
  ...russianSToZ,
};
