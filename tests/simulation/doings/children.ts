/*
 * Doings with the children's profiles: choosing, adding and correcting them.
 */
import { type Doings } from '../hand';

/** Other families have children of these names too. */
const NAMES = ['Leo', 'Mia'];

export const children = {
  'turns to another child': async ({ app, one }) => app.setCurrentChildId(one('children')),
  'tells of another child': async ({ app, chance }) => {
    // With three children a fourth is still added. With four, nothing happens, which keeps the
    // family small.
    if ((await app.children.countChildren()) > 3) return;
    await app.children.upsertChild({ name: chance.pick(NAMES), birthday: null });
  },
  'corrects a child’s profile': async ({ app, chance, one, news }) => {
    const birthday = chance.pick(['2020-02-02', '2020-02-03', null]);
    await app.children.upsertChild({ id: one('children'), name: news(), birthday });
  },
} satisfies Doings;
