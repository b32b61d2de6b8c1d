import { englishAToC } from './aToC';
import { englishDToI } from './dToI';
import { englishJToR } from './jToR';
import { englishSToZ } from './sToZ';

export const englishDictionary = { ...englishAToC, ...englishDToI, ...englishJToR, ...englishSToZ };
