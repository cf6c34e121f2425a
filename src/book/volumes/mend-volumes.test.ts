/*
 * Checks which repair is offered for a set's volumes, on the page and in the sheet with the list.
 * The flags come from the real `flagsOf`, so the cases cover its rules together with the choice
 * between adding and reporting.
 */
import { strings } from '@/strings';

import { type BookPage } from '../page/book-page';
import { flagsOf } from '../page/flags';
import { listAction, mendingVolumes } from './mend-volumes';

const t = strings('en');
const [ADD, REPORT] = [t.setAddVolume, t.setVolumesWrongEntry];

test.each([
  ['a real box', { meta_source: 'openlibrary' }, true, 2, [ADD, ADD]],
  ['one that the family made itself, with one book at home', {}, false, 2, [ADD, ADD]],
  ['one that others have', { meta_source: 'openlibrary' }, false, 0, []],
  ['the catalogue’s', { meta_source: 'catalog' }, true, 2, [REPORT, REPORT]],
  ['the catalogue’s, which counts more', { meta_source: 'catalog' }, true, 1, [REPORT, ADD]],
])('the volumes of %s: completed, or reported', (_, more, onShelf, owned, offered) => {
  const volumes = ['a', 'b'].slice(0, owned).map((id) => ({ id }));
  const facts = {
    book: { kind: 'set', title: 'Box', ...more },
    access: { perms: {} },
    onShelf,
    volumes,
    ownedVolumeIds: new Set(onShelf ? [] : volumes),
    missingVolumes: [],
    setRefs: [],
    parentShelf: {},
    logs: [],
  } as unknown as Parameters<typeof flagsOf>[0];
  // `flagsOf` supplies the permissions that both functions read.
  const page = { ...facts, ...flagsOf(facts), t } as unknown as BookPage;
  // The order matches `offered`: page first, then sheet. Where both repairs are allowed, they
  // differ, as in [REPORT, ADD].
  const actions = [mendingVolumes(page), listAction(page)];
  // An undefined action adds no label, so an empty list means that neither place offers anything.
  expect(actions.flatMap((one) => one?.label ?? [])).toEqual(offered);
});
