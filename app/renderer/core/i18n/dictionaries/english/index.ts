/*
 * Merges four partial tables into the English dictionary, from which the key types are derived.
 */
import { joinParts } from '../entry';
import { englishAToC } from './aToC';
import { englishDToI } from './dToI';
import { englishJToR } from './jToR';
import { englishSToZ } from './sToZ';

export const englishDictionary = joinParts(englishAToC, englishDToI, englishJToR, englishSToZ);
