/*
 * Holds the Russian and English wording for creating, uploading, converting and opening documents,
 * as one dictionary whose accessor other modules call to get a `t` function. Many entries come in
 * sets of four, one for each kind: document, spreadsheet, presentation and scheme. getMessageStep
 * builds most of the keys it asks for by joining a kind's word to a stage's suffix, then passes in
 * the names that fill the braces. The keys are therefore a contract between this dictionary and
 * the tables in stepTexts.ts, and the two have to change together.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * Searching for a whole key may find no use of it, because
 * 'nerlodocument-spreadsheet-created-desc' is put together from 'spreadsheet' and 'created-desc'.
 * The failure keys turn the order round, with the verb before the kind, as in
 * 'nerlodocument-uploading-spreadsheet-failed'. The kinds have whole sentences of their own
 * because Russian participles agree in gender («создан», but «создана») and nouns change their
 * case. `{documentName}` and `{chatName}` must match the property names given to `t`. The English
 * wording says "table" and "diagram" where the keys say spreadsheet and scheme, so a key can't be
 * derived from its text.
 */
export const documentTexts = createI18nModule({
  'nerlodocument-document': { ru: 'Документ', en: 'Document' },
  'nerlodocument-spreadsheet': { ru: 'Таблица', en: 'Table' },
  'nerlodocument-presentation': { ru: 'Презентация', en: 'Presentation' },
  'nerlodocument-scheme': { ru: 'Схема', en: 'Diagram' },
  'nerlodocument-new-document': { ru: 'Новый документ', en: 'New document' },
  'nerlodocument-new-spreadsheet': { ru: 'Новая таблица', en: 'New table' },
  'nerlodocument-new-presentation': { ru: 'Новая презентация', en: 'New presentation' },
  'nerlodocument-new-scheme': { ru: 'Новая схема', en: 'New diagram' },
  'nerlodocument-document-creating-title': { ru: 'Создание документа', en: 'Creating the document' },
  'nerlodocument-spreadsheet-creating-title': { ru: 'Создание таблицы', en: 'Creating the table' },
  'nerlodocument-presentation-creating-title': { ru: 'Создание презентации', en: 'Creating the presentation' },
  'nerlodocument-scheme-creating-title': { ru: 'Создание схемы', en: 'Creating the diagram' },
  'nerlodocument-document-creating-processing': {
    ru: 'Документ «{documentName}» создается. Дождитесь завершения процесса',
    en: 'The document "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-spreadsheet-creating-processing': {
    ru: 'Таблица «{documentName}» создается. Дождитесь завершения процесса',
    en: 'The table "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-presentation-creating-processing': {
    ru: 'Презентация «{documentName}» создается. Дождитесь завершения процесса',
    en: 'The presentation "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-scheme-creating-processing': {
    ru: 'Схема «{documentName}» создается. Дождитесь завершения процесса',
    en: 'The diagram "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-document-converting-body': {
    ru: 'Файл «{documentName}» преобразовывается в документ. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is being converted to a document. Wait for the process to complete',
  },
  'nerlodocument-spreadsheet-converting-body': {
    ru: 'Файл «{documentName}» преобразовывается в таблицу. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is being converted to a table. Wait for the process to complete',
  },
  'nerlodocument-presentation-converting-body': {
    ru: 'Файл «{documentName}» преобразовывается в презентацию. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is being converted to a presentation. Wait for the process to complete',
  },
  'nerlodocument-scheme-converting-body': {
    ru: 'Файл «{documentName}» преобразовывается в схему. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is being converted to a diagram. Wait for the process to complete',
  },
  'nerlodocument-document-name-exists': {
    ru: 'Документ с таким именем уже существует',
    en: 'A document with that name already exists',
  },
  'nerlodocument-spreadsheet-name-exists': {
    ru: 'Таблица с таким именем уже существует',
    en: 'A table with that name already exists',
  },
  'nerlodocument-presentation-name-exists': {
    ru: 'Презентация с таким именем уже существует',
    en: 'A presentation with that name already exists',
  },
  'nerlodocument-scheme-name-exists': {
    ru: 'Схема с таким именем уже существует',
    en: 'A diagram with that name already exists',
  },
  'nerlodocument-document-created-title': { ru: 'Документ создан', en: 'The document has been created' },
  'nerlodocument-spreadsheet-created-title': { ru: 'Таблица создана', en: 'The table has been created' },
  'nerlodocument-presentation-created-title': { ru: 'Презентация создана', en: 'The presentation has been created' },
  'nerlodocument-scheme-created-title': { ru: 'Схема создана', en: 'The diagram has been created' },
  'nerlodocument-document-created-desc': {
    ru: 'Документ «{documentName}» создан и может быть отправлен в чат «{chatName}»',
    en: 'Document "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-spreadsheet-created-desc': {
    ru: 'Таблица «{documentName}» создана и может быть отправлена в чат «{chatName}»',
    en: 'Table "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-presentation-created-desc': {
    ru: 'Презентация «{documentName}» создана и может быть отправлена в чат «{chatName}»',
    en: 'Presentation "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-scheme-created-desc': {
    ru: 'Схема «{documentName}» создана и может быть отправлена в чат «{chatName}»',
    en: 'Diagram "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-document-uploaded-genus': { ru: 'Документ загружен', en: 'The document has been uploaded' },
  'nerlodocument-spreadsheet-uploaded-genus': { ru: 'Таблица загружена', en: 'The table has been uploaded' },
  'nerlodocument-presentation-uploaded-genus': {
    ru: 'Презентация загружена',
    en: 'The presentation has been uploaded',
  },
  'nerlodocument-scheme-uploaded-genus': { ru: 'Схема загружена', en: 'The diagram has been uploaded' },
  'nerlodocument-document-uploaded-desc': {
    ru: 'Документ «{documentName}» загружен и может быть отправлен в чат «{chatName}»',
    en: 'Document "{documentName}" has been uploaded and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-spreadsheet-uploaded-desc': {
    ru: 'Таблица «{documentName}» загружена и может быть отправлена в чат «{chatName}»',
    en: 'Table "{documentName}" has been uploaded and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-presentation-uploaded-desc': {
    ru: 'Презентация «{documentName}» загружена и может быть отправлена в чат «{chatName}»',
    en: 'Presentation "{documentName}" has been uploaded and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-scheme-uploaded-desc': {
    ru: 'Схема «{documentName}» загружена и может быть отправлена в чат «{chatName}»',
    en: 'Diagram "{documentName}" has been uploaded and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-document-converted-genus': { ru: 'Документ преобразован', en: 'The document has been converted' },
  'nerlodocument-spreadsheet-converted-genus': { ru: 'Таблица преобразована', en: 'The table has been converted' },
  'nerlodocument-presentation-converted-genus': {
    ru: 'Презентация преобразована',
    en: 'The presentation has been converted',
  },
  'nerlodocument-scheme-converted-genus': { ru: 'Схема преобразована', en: 'The diagram has been converted' },
  'nerlodocument-document-converted-desc': {
    ru: 'Документ «{documentName}» преобразован и может быть отправлен в чат «{chatName}»',
    en: 'Document "{documentName}" has been converted and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-spreadsheet-converted-desc': {
    ru: 'Таблица «{documentName}» преобразована и может быть отправлена в чат «{chatName}»',
    en: 'Table "{documentName}" has been converted and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-presentation-converted-desc': {
    ru: 'Презентация «{documentName}» преобразована и может быть отправлена в чат «{chatName}»',
    en: 'Presentation "{documentName}" has been converted and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-scheme-converted-desc': {
    ru: 'Схема «{documentName}» преобразована и может быть отправлена в чат «{chatName}»',
    en: 'Diagram "{documentName}" has been converted and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-creating-document-failed': {
    ru: 'Не удалось создать документ',
    en: 'The document could not be created',
  },
  'nerlodocument-creating-spreadsheet-failed': {
    ru: 'Не удалось создать таблицу',
    en: 'The table could not be created',
  },
  'nerlodocument-creating-presentation-failed': {
    ru: 'Не удалось создать презентацию',
    en: 'The presentation could not be created',
  },
  'nerlodocument-creating-scheme-failed': { ru: 'Не удалось создать схему', en: 'The diagram could not be created' },
  'nerlodocument-uploading-document-failed': {
    ru: 'Не удалось загрузить документ',
    en: 'The document could not be uploaded',
  },
  'nerlodocument-uploading-spreadsheet-failed': {
    ru: 'Не удалось загрузить таблицу',
    en: 'The table could not be uploaded',
  },
  'nerlodocument-uploading-presentation-failed': {
    ru: 'Не удалось загрузить презентацию',
    en: 'The presentation could not be uploaded',
  },
  'nerlodocument-uploading-scheme-failed': {
    ru: 'Не удалось загрузить схему',
    en: 'The diagram could not be uploaded',
  },
  'nerlodocument-converting-document-failed': {
    ru: 'Не удалось преобразовать документ',
    en: 'The document could not be converted',
  },
  'nerlodocument-converting-spreadsheet-failed': {
    ru: 'Не удалось преобразовать таблицу',
    en: 'The table could not be converted',
  },
  'nerlodocument-converting-presentation-failed': {
    ru: 'Не удалось преобразовать презентацию',
    en: 'The presentation could not be converted',
  },
  'nerlodocument-converting-scheme-failed': {
    ru: 'Не удалось преобразовать схему',
    en: 'The diagram could not be converted',
  },
  'nerlodocument-converting-title': { ru: 'Преобразование для совместной работы', en: 'Conversion for collaboration' },
  'nerlodocument-opening': { ru: 'Открытие документа', en: 'Opening the document' },
  'nerlodocument-file-opening': { ru: 'Открытие «{documentName}»', en: 'Opening "{documentName}"' },
  'nerlodocument-by-default': {
    ru: 'Название документа будет заполнено по умолчанию ({documentName}), если поле не будет заполнено',
    en: 'The document name will be filled in by default ({documentName}) if the field is not filled in',
  },
  'nerlodocument-try-later': { ru: 'Попробуйте позже', en: 'Try again later' },
  'nerlodocument-close-button': { ru: 'Закрыть', en: 'Close' },
});
