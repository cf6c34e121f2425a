import { type Insight } from '../../catalogue/books';
import { askModel } from '../../core/ask-model';
import { type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { evaluationQuestion } from '../evaluation/question';
import { type Judgement, readAnswer } from '../evaluation/read-answer';
import { seriesOf } from '../evaluation/series';
import { keepWarnings } from '../evaluation/take-over';
import { ownCopy } from '../same-book/merge-books';
import { saidOfWork } from '../outside/outside-books';
import { notesIn, withWarnings } from '../warnings';

/** What the pages say of the book; null where they can't be read, or seem to be another book's. */
export async function judgePages(
  service: Service,
  familyId: string,
  book: Book,
  photos: Buffer[],
): Promise<Judgement | null> {
  const question = evaluationQuestion(service, book, photos);
  const answer = await askModel(service, familyId, question, 'photo');
  const judged = readAnswer(answer, saidOfWork(service, book.isbn), true);
  return judged?.insight.evidence_level === 'pages' ? judged : null;
}

/**
 * Keeps an evaluation by photographed pages, in this family's own copy of the book. Notes from the
 * earlier evaluation stay, since a few pages don't show every scene.
 */
export function keepJudgement(
  service: Service,
  familyId: string,
  book: Book,
  { insight, audience, series }: Judgement,
): void {
  const before: Insight | null = JSON.parse(book.insight ?? book.waiting ?? 'null');
  const judged = keepWarnings(insight, before);
  const all = before ? withWarnings(judged, notesIn(before)) : judged;
  ownCopy(service, familyId, book, {
    insight: JSON.stringify({ ...all, about: book.title }),
    waiting: null,
    ai_status: 'done',
    ai_error: null,
    ...(audience && { audience }),
    ...(series && seriesOf(service, book, series)),
  });
}
