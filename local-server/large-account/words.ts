/**
 * Word lists from which `Crowd` draws people, room names and message texts. `list` splits at each
 * single space, so an entry cannot hold a space itself, and a doubled space would give an empty
 * one. Adding or moving a word changes what the same seed picks from that list, and with it the
 * generated account.
 */
const list = (words: string) => words.split(' ');

/** Given names, and the family names that go with them. */
export const NAMES = [
  [
    list('Aisha Bruno Chloe Daniel Emma Felix Greta Hugo Ines Jamal Keiko Lucas Marta Noah Olivia Pablo Rosa Theo'),
    list('Abbott Berg Costa Duval Engel Fischer Garcia Holm Ito Jansen Khan Lund Moreau Novak Osei Park Quinn Rossi'),
  ],
  [
    list('Алексей Борис Виктор Глеб Денис Егор Иван Лев Максим Никита Павел Сергей Фёдор Юрий'),
    list('Андреев Волков Громов Давыдов Егоров Жуков Козлов Миронов Никитин Павлов Рыбаков Смирнов Титов Фомин'),
  ],
  [
    list('Алина Валерия Галина Дарья Ева Зоя Ирина Ксения Лидия Марина Нина Ольга Софья Татьяна'),
    list('Антонова Власова Голубева Демина Ершова Захарова Крылова Львова Маркова Осипова Панова Серова Уварова'),
  ],
] as const;

export const POSITIONS = list('Engineer Designer Accountant Buyer Consultant Инженер Аналитик Менеджер Экономист');

export const ROOM_SUBJECTS = list('Project Tender Audit Rollout Workshop Проект Закупка Договор Поставка Обучение');

/**
 * Subject and place are drawn apart from each other, so a room name may mix both languages, as in
 * "Project Север 12".
 */
export const ROOM_PLACES = list('North Harbour Riverside Hillcrest Airport Север Восток Заречье Центр Побережье');

/**
 * Short and long texts, line breaks and emoji, so that message heights differ. They are written
 * plainly here and enciphered by `Crowd`.
 */
export const PHRASES = [
  'Good morning!',
  'Could you have a look before noon?',
  'Done, thanks.',
  'The figures are in the shared folder.',
  'Shall we move it to Thursday?',
  'I asked the supplier again. They promise an answer by the end of the week, but I would not plan around it.',
  'Works for me 👍',
  'Two things are left:\n1. the wording\n2. the dates',
  'Добрый день!',
  'Посмотрите, пожалуйста, до обеда.',
  'Готово, спасибо.',
  'Счёт отправили вчера вечером.',
  'Давайте перенесём на четверг?',
  'Поставщик обещает ответить до конца недели, но я бы на это не рассчитывал: в прошлый раз ждали месяц.',
  'Договорились 👍',
  'Осталось два вопроса:\n1. формулировки\n2. сроки',
];
