import { createI18nModule } from '../../core/i18n';

export const documentTexts = createI18nModule({
  'nerlodocument-document': { ru: 'Документ', en: 'Document' },
  'nerlodocument-spreadsheet': { ru: 'Таблица', en: 'Table' },
  'nerlodocument-presentation': { ru: 'Презентация', en: 'Presentation' },
  'nerlodocument-scheme': { ru: 'Схема', en: 'Scheme' },
  'nerlodocument-new-document': { ru: 'Новый Документ', en: 'new Document' },
  'nerlodocument-new-spreadsheet': { ru: 'Новая Таблица', en: 'new Table' },
  'nerlodocument-new-presentation': { ru: 'Новая Презентация', en: 'New Presentation' },
  'nerlodocument-new-scheme': { ru: 'Новая Схема', en: 'new Scheme' },
  'nerlodocument-document-creating-title': { ru: 'Создание Документа', en: 'Creating the Document' },
  'nerlodocument-spreadsheet-creating-title': { ru: 'Создание Таблицы', en: 'Creating the Table' },
  'nerlodocument-presentation-creating-title': { ru: 'Создание Презентации', en: 'Creating the Presentation' },
  'nerlodocument-scheme-creating-title': { ru: 'Создание Схемы', en: 'Creating the Schema' },
  'nerlodocument-document-creating-processing': {
    ru: 'Документ "{documentName}" создается. Дождитесь завершения процесса',
    en: 'The Document "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-spreadsheet-creating-processing': {
    ru: 'Таблица "{documentName}" создается. Дождитесь завершения процесса',
    en: 'The Table "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-presentation-creating-processing': {
    ru: 'Презентация "{documentName}" создается. Дождитесь завершения процесса',
    en: 'The Presentation "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-scheme-creating-processing': {
    ru: 'Схема "{documentName}" создается. Дождитесь завершения процесса',
    en: 'The Scheme "{documentName}" is being created. Wait for the process to complete',
  },
  'nerlodocument-document-converting-body': {
    ru: 'Файл "{documentName}" преобразовывается в Документ. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is converted to Document. Wait for the process to complete',
  },
  'nerlodocument-spreadsheet-converting-body': {
    ru: 'Файл "{documentName}" преобразовывается в Таблицу. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is converted to Table. Wait for the process to complete',
  },
  'nerlodocument-presentation-converting-body': {
    ru: 'Файл "{documentName}" преобразовывается в Презентацию. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is converted to Presentation. Wait for the process to complete',
  },
  'nerlodocument-scheme-converting-body': {
    ru: 'Файл "{documentName}" преобразовывается в Схему. Дождитесь завершения процесса',
    en: 'The file "{documentName}" is converted to Scheme. Wait for the process to complete',
  },
  'nerlodocument-document-name-exists': {
    ru: 'Документ с таким именем уже существует',
    en: 'Document with that name already exists',
  },
  'nerlodocument-spreadsheet-name-exists': {
    ru: 'Таблица с таким именем уже существует',
    en: 'Spreadsheet with that name already exists',
  },
  'nerlodocument-presentation-name-exists': {
    ru: 'Презентация с таким именем уже существует',
    en: 'Presentation with that name already exists',
  },
  'nerlodocument-scheme-name-exists': {
    ru: 'Схема с таким именем уже существует',
    en: 'Scheme with that name already exists',
  },
  'nerlodocument-document-created-title': { ru: 'Документ создан', en: 'The Document has been created' },
  'nerlodocument-spreadsheet-created-title': { ru: 'Таблица создана', en: 'The Table has been created' },
  'nerlodocument-presentation-created-title': { ru: 'Презентация создана', en: 'The Presentation has been created' },
  'nerlodocument-scheme-created-title': { ru: 'Схема создана', en: 'new Scheme' },
  'nerlodocument-document-created-desc': {
    ru: 'Документ "{documentName}" создан и может быть отправлен в чат "{chatName}"',
    en: 'Document "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-spreadsheet-created-desc': {
    ru: 'Таблица "{documentName}" создана и может быть отправлена в чат "{chatName}"',
    en: 'Table "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-presentation-created-desc': {
    ru: 'Презентация "{documentName}" создана и может быть отправлена в чат "{chatName}"',
    en: 'Presentation "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-scheme-created-desc': {
    ru: 'Схема "{documentName}" создана и может быть отправлена в чат "{chatName}"',
    en: 'Scheme "{documentName}" has been created and can be sent to the "{chatName}" chat',
  },
  'nerlodocument-document-uploaded-genus': { ru: 'Документ загружен', en: 'The Document has been uploaded' },
  'nerlodocument-spreadsheet-uploaded-genus': { ru: 'Таблица загружена', en: 'The Table has been uploaded' },
  'nerlodocument-presentation-uploaded-genus': {
    ru: 'Презентация загружена',
    en: 'The Presentation has been uploaded',
  },
  'nerlodocument-scheme-uploaded-genus': { ru: 'Схема загружена', en: 'The Scheme has been uploaded' },
  'nerlodocument-document-uploaded-desc': {
    ru: 'Документ "{documentName}" загружен и может быть отправлен в чат "{chatName}"',
    en: 'Document "{documentName}" is uploaded and can be sent to chat "{chatName}"',
  },
  'nerlodocument-spreadsheet-uploaded-desc': {
    ru: 'Таблица "{documentName}" загружена и может быть отправлена в чат "{chatName}"',
    en: 'Table "{documentName}" is uploaded and can be sent to chat "{chatName}"',
  },
  'nerlodocument-presentation-uploaded-desc': {
    ru: 'Презентация "{documentName}" загружена и может быть отправлена в чат "{chatName}"',
    en: 'Presentation "{documentName}" is uploaded and can be sent to chat "{chatName}"',
  },
  'nerlodocument-scheme-uploaded-desc': {
    ru: 'Схема "{documentName}" загружена и может быть отправлена в чат "{chatName}"',
    en: 'Scheme "{documentName}" is uploaded and can be sent to chat "{chatName}"',
  },
  'nerlodocument-document-converted-genus': { ru: 'Документ преобразован', en: 'The Document has been converted' },
  'nerlodocument-spreadsheet-converted-genus': { ru: 'Таблица преобразована', en: 'The Table has been converted' },
  'nerlodocument-presentation-converted-genus': {
    ru: 'Презентация преобразована',
    en: 'The Presentation has been converted',
  },
  'nerlodocument-scheme-converted-genus': { ru: 'Схема преобразована', en: 'The Scheme has been converted' },
  'nerlodocument-document-converted-desc': {
    ru: 'Документ "{documentName}" преобразован и может быть отправлен в чат "{chatName}"',
    en: 'Document "{documentName}" has been converted and can be sent to chat "{chatName}"',
  },
  'nerlodocument-spreadsheet-converted-desc': {
    ru: 'Таблица "{documentName}" преобразована и может быть отправлена в чат "{chatName}"',
    en: 'Table "{documentName}" has been converted and can be sent to chat "{chatName}"',
  },
  'nerlodocument-presentation-converted-desc': {
    ru: 'Презентация "{documentName}" преобразована и может быть отправлена в чат "{chatName}"',
    en: 'Presentation "{documentName}" has been converted and can be sent to chat "{chatName}"',
  },
  'nerlodocument-scheme-converted-desc': {
    ru: 'Схема "{documentName}" преобразована и может быть отправлена в чат "{chatName}"',
    en: 'Scheme "{documentName}" has been converted and can be sent to chat "{chatName}"',
  },
  'nerlodocument-creating-document-failed': {
    ru: 'Невозможно создать Документ',
    en: 'It is impossible to create a Document',
  },
  'nerlodocument-creating-spreadsheet-failed': {
    ru: 'Невозможно создать Таблицу',
    en: 'It is impossible to create a Table',
  },
  'nerlodocument-creating-presentation-failed': {
    ru: 'Невозможно создать Презентацию',
    en: 'It is impossible to create a Presentation',
  },
  'nerlodocument-creating-scheme-failed': { ru: 'Невозможно создать Схему', en: 'It is impossible to create a Scheme' },
  'nerlodocument-uploading-document-failed': {
    ru: 'Невозможно загрузить Документ',
    en: 'It is impossible to upload a Document',
  },
  'nerlodocument-uploading-spreadsheet-failed': {
    ru: 'Невозможно загрузить Таблицу',
    en: 'It is impossible to upload a Table',
  },
  'nerlodocument-uploading-presentation-failed': {
    ru: 'Невозможно загрузить Презентацию',
    en: 'It is impossible to upload a Presentation',
  },
  'nerlodocument-uploading-scheme-failed': {
    ru: 'Невозможно загрузить Схему',
    en: 'It is impossible to upload a Scheme',
  },
  'nerlodocument-converting-document-failed': {
    ru: 'Невозможно преобразовать Документ',
    en: 'It is impossible to convert a Document',
  },
  'nerlodocument-converting-spreadsheet-failed': {
    ru: 'Невозможно преобразовать Таблицу',
    en: 'It is impossible to convert a Table',
  },
  'nerlodocument-converting-presentation-failed': {
    ru: 'Невозможно преобразовать Презентацию',
    en: 'It is impossible to convert a Presentation',
  },
  'nerlodocument-converting-scheme-failed': {
    ru: 'Невозможно преобразовать Схему',
    en: 'It is impossible to convert a Scheme',
  },
  'nerlodocument-converting-title': { ru: 'Преобразование для совместной работы', en: 'Conversion for collaboration' },
  'nerlodocument-opening': { ru: 'Открытие документа', en: 'Opening the document' },
  'nerlodocument-file-opening': { ru: 'Открытие "{documentName}"', en: 'Opening "{documentName}"' },
  'nerlodocument-by-default': {
    ru: 'Название документа будет заполнено по умолчанию ({documentName}), если поле не будет заполнено',
    en: 'The document name will be filled in by default ({documentName}) if the field is not filled in',
  },
  'nerlodocument-try-later': { ru: 'Попробуйте позже', en: 'Try later' },
  'nerlodocument-close-button': { ru: 'Закрыть', en: 'Close' },
});
