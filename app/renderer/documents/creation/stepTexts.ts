/*
 * Turns the progress of obtaining a document into the title and messages to show for it. The state
 * selects a row of key suffixes, the kind selects a word, and the two are joined into a key of
 * documentTexts. Opening is settled first, then a failure, then completion, and what remains
 * counts as work in progress.
 */
import type { RequestFailure } from '../../connection/rest';
import { CREATE_DOCUMENT_STATE, CREATE_DOCUMENT_STEPS, NERLODOCUMENT_TYPES } from '../../core/consts';
import type { DocumentKind } from '../../core/helpers';
import { documentTexts } from './documentTexts';

/**
 * Taken out by name because they serve both as the computed keys of the wording table and in the
 * comparisons below.
 */
const { CREATE, UPLOAD, CONVERT, OPENING } = CREATE_DOCUMENT_STATE;

/**
 * The union of the constant's values, so a state added there has to be given a row in WORDING or
 * be handled before the lookup.
 */
export type CreationState = (typeof CREATE_DOCUMENT_STATE)[keyof typeof CREATE_DOCUMENT_STATE];
export type CreationStep = (typeof CREATE_DOCUMENT_STEPS)[keyof typeof CREATE_DOCUMENT_STEPS];

/** What stands for a kind inside the dictionary's keys. */
export const KIND_WORDS = {
  [NERLODOCUMENT_TYPES.TEXT]: 'document',
  [NERLODOCUMENT_TYPES.TABLE]: 'spreadsheet',
  [NERLODOCUMENT_TYPES.PRESENTATION]: 'presentation',
  [NERLODOCUMENT_TYPES.SCHEME]: 'scheme',
} as const;

/**
 * Key suffixes for each state. `verb` is used in failure keys alone, where it stands before the
 * kind's word. An upload shares 'converting-body' with a conversion, so while loading it says that
 * the file is being converted. OPENING has no row, as its texts don't depend on the kind.
 */
const WORDING = {
  [CREATE]: { working: 'creating-processing', doneTitle: 'created-title', done: 'created-desc', verb: 'creating' },
  [UPLOAD]: { working: 'converting-body', doneTitle: 'uploaded-genus', done: 'uploaded-desc', verb: 'uploading' },
  [CONVERT]: { working: 'converting-body', doneTitle: 'converted-genus', done: 'converted-desc', verb: 'converting' },
} as const;

/**
 * `documentName` and `chatName` are named after the placeholders in the dictionary. Of the texts
 * chosen here, only those for a finished document mention the chat.
 */
interface Progress {
  state: CreationState;
  step: CreationStep;
  type: DocumentKind;
  documentName: string;
  chatName?: string;
  failure?: RequestFailure;
}

/**
 * The rest parameter `names` gathers the document's and the chat's name, and goes to `t` as it is.
 */
export function getMessageStep({ state, step, type, failure, ...names }: Progress): {
  title: string;
  message?: string;
  infoMessage?: string;
} {
  const { t } = documentTexts();
  // This has to come before the lookup in WORDING, which has no row for OPENING: destructuring the
  // missing row would throw.
  if (state === OPENING) return { title: t('nerlodocument-opening'), message: t('nerlodocument-file-opening', names) };

  const word = KIND_WORDS[type];
  const { working, doneTitle, done, verb } = WORDING[state];
  // A failure outranks the step, so it is reported even if the step is already CREATED. A failed
  // upload of a table gets the title 'nerlodocument-uploading-spreadsheet-failed'. Status 500 with
  // the text 'away' gives the details "code: 500, message: away", and a missing status is shown as
  // 0.
  if (failure) {
    return {
      title: t(`nerlodocument-${verb}-${word}-failed`),
      message: t('nerlodocument-try-later'),
      infoMessage: `code: ${failure.status ?? 0}, message: ${failure.responseText ?? ''}`,
    };
  }
  // For a converted presentation these keys become 'nerlodocument-presentation-converted-genus'
  // and 'nerlodocument-presentation-converted-desc'.
  if (step === CREATE_DOCUMENT_STEPS.CREATED) {
    return { title: t(`nerlodocument-${word}-${doneTitle}`), message: t(`nerlodocument-${word}-${done}`, names) };
  }
  // Only a conversion has a title of its own, the same for each kind. An upload goes under the
  // title for creating.
  const title = t(state === CONVERT ? 'nerlodocument-converting-title' : `nerlodocument-${word}-creating-title`);
  // The waiting message belongs to the LOAD step. Other unfinished steps get the title alone.
  return step === CREATE_DOCUMENT_STEPS.LOAD
    ? { title, message: t(`nerlodocument-${word}-${working}`, names) }
    : { title };
}
