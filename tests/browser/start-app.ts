import { WEB_ROOT } from '../../scripts/build';
import { idOf } from '../../service/catalogue/books';
import { childId } from '../../service/sample/cast';
import { type RunningService, startService } from '../../service/start';
import { signIn } from '../../service/test-client';

/** The app and a service of its own, with its data in memory; `sample` brings a family along. */
export const startApp = ({ sample = false, dev = true } = {}) =>
  startService({ port: 0, data: ':memory:', dev, sample, webRoot: WEB_ROOT });

/** A child of the sample family wants a book, and the parents have to answer. */
export async function askForBook(app: RunningService): Promise<void> {
  const dad = await signIn(app, '13800000002');
  const wish = { book_id: idOf('well-library'), child_id: childId('guoguo'), source: 'detail' };
  await dad.sync({ wishlist: [{ id: 'asked', ...wish, review_status: 'pending' }] });
}
