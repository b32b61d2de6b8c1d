/**
 * Holds the sample people and their departments as plain data for the code that seeds users and
 * draws portraits. A row's position counts as much as its content: creation date, extension and
 * colours follow from it, so a row inserted in the middle changes those of everybody after it. Ids
 * come from the login, so they survive reordering but not renaming.
 */
export type Hair = 'long' | 'bob' | 'bun' | 'short' | 'curly' | 'beard';

type Row = [login: string, name: string, position: string, hair: Hair, moodType?: number, moodText?: string];

/** Mood types: 1 own text, 2 vacation, 3 business trip, 4 sick, 5 day off, 6 busy. */
export const samplePeople: Row[] = [
  ['anna', 'Anna Lindgren', 'Product manager', 'long'],
  ['benjamin', 'Ben Okafor', 'Software engineer', 'short', 1, 'Headphones on until lunch'],
  ['vera', 'Вера Соколова', 'Руководитель отдела', 'bob', 6],
  ['dmitry', 'Дмитрий Орлов', 'Системный администратор', 'beard', 1, 'Дежурю до пятницы'],
  ['clara', 'Clara Mendes', 'Designer', 'curly', 1, 'Sketching the spring catalogue'],
  ['elena', 'Елена Морозова', 'Главный бухгалтер', 'bun'],
  ['farid', 'Farid Rahimi', 'Data analyst', 'beard', 3],
  ['grace', 'Grace Whitfield', 'Managing director', 'bob'],
  ['igor', 'Игорь Белов', 'Инженер по качеству', 'short', 2],
  ['hannah', 'Hannah Vogel', 'Recruiter', 'long', 1, 'Interviews all day'],
  ['kirill', 'Кирилл Зайцев', 'Разработчик', 'curly'],
  ['jonas', 'Jonas Eriksen', 'Support lead', 'short', 5],
  ['maria', 'Мария Лебедева', 'Юрист', 'long', 1, 'На связи после обеда'],
  ['liam', 'Liam Hartley-Reyes', 'Account manager', 'beard', 1, 'Call me, and I mirror you'],
  ['natalia', 'Наталья Кузнецова', 'Офис-менеджер', 'bun', 4],
  ['meiling', 'Mei Ling Tan', 'Security engineer', 'bob'],
  ['oleg', 'Олег Тихонов', 'Логист', 'short', 3],
  ['priya', 'Priya Raman', 'Engineering manager', 'long', 6],
  ['polina', 'Полина Воронцова-Дашкевич', 'Специалист по внутренним коммуникациям', 'curly'],
  ['samuel', 'Samuel Adeyemi', 'Sales director', 'short', 1, 'At the trade fair, stand 14'],
  ['roman', 'Роман Гусев', 'Архитектор', 'beard'],
  ['tessa', 'Tessa de Vries', 'Technical writer', 'bun', 2],
  ['timur', 'Тимур Сафин', 'Аналитик', 'short', 1, 'Работаю из дома'],
  ['yulia', 'Юлия Новикова', 'Маркетолог', 'bob'],
];

/**
 * Each login stands in one list here, and the name of that list becomes the person's companyName
 * in seedPeople. The manager and departmentId come from a separate grouping in sampleDetails,
 * which a change here leaves as it is. A login missing here gets an empty companyName.
 */
export const sampleDepartments: Record<string, string[]> = {
  Product: ['anna', 'clara', 'farid', 'tessa', 'timur'],
  Development: ['benjamin', 'igor', 'kirill', 'meiling', 'priya', 'roman'],
  Management: ['grace', 'hannah'],
  Sales: ['jonas', 'liam', 'samuel', 'yulia'],
  'Финансы и право': ['elena', 'maria'],
  Администрация: ['vera', 'dmitry', 'natalia', 'oleg', 'polina'],
};
