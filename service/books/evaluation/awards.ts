import { type Said } from '../../catalogue/entry';

/** As libraries name them among a book's subjects. */
const AWARDS: [RegExp, ...Said][] = [
  [/caldecott.medal/i, '凯迪克金奖', 'Caldecott Medal'],
  [/caldecott.honor/i, '凯迪克银奖', 'Caldecott Honor'],
  [/newbery.medal/i, '纽伯瑞金奖', 'Newbery Medal'],
  [/newbery.honor/i, '纽伯瑞银奖', 'Newbery Honor'],
  [/greenaway.medal/i, '凯特·格林纳威奖', 'Kate Greenaway Medal'],
  [/carnegie.medal/i, '卡内基奖', 'Carnegie Medal'],
  [/geisel.(award|medal)/i, '苏斯博士奖', 'Theodor Seuss Geisel Award'],
];

/**
 * The awards come from the book's subjects, not from the model: a model would give a book what its
 * author has won for another book.
 */
export const awardsIn = (subjects: string[]): Said[] =>
  AWARDS.flatMap(([name, ...said]) =>
    subjects.some((subject) => name.test(subject)) ? [said] : [],
  );
