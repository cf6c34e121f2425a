import { type ContributionKind } from '@/api/contributions';

import { idOf } from '../catalogue/books';
import { awardBadges } from '../contributions/badges';
import { contribute } from '../contributions/ledger';
import { type Person, personId } from './cast';
import { type Filler } from './filler';

/** What the family gave to the shared catalogue: who, what, how many days ago, for which books. */
const GIVEN: [Person, ContributionKind, number, string[], object?][] = [
  ['mum', 'first_analysis', 300, ['adun-awake', 'night-market', 'tooth', 'ducks', 'umbrellas']],
  ['mum', 'first_analysis', 240, ['whale', 'thunder', 'receipts', 'noodles', 'moon-cat']],
  ['dad', 'first_analysis', 120, ['soup-sea', 'city-wall', 'lane-neighbour']],
  ['mum', 'isbn_named', 260, ['night-market', 'receipts']],
  ['mum', 'cover_shared', 200, ['adun-cloud', 'pip-hat', 'tractors']],
  ['dad', 'page_evidence', 90, ['ant-belly', 'new-school']],
  ['mum', 'proposal', 60, ['garden-spring'], { field: 'translator' }],
  ['mum', 'content_note', 45, ['thunder'], { tag: 'scary' }],
  ['grandpa', 'cover_shared', 30, ['flap-socks']],
];

const DAY_MS = 86_400_000;

export function fillContributions({ service, familyId, ago }: Filler): void {
  for (const [person, kind, days, books, detail] of GIVEN) {
    const by = { userId: personId(person), familyId, childId: null };
    books.forEach((book, at) => {
      const given = { bookId: idOf(book), at: ago(days - at), detail };
      contribute(service, by, kind, given);
    });
  }
  // Other families came one after the other.
  for (const days of [290, 230, 170, 100, 40, 0]) {
    const then = { ...service, now: () => service.now() - days * DAY_MS };
    awardBadges(then, familyId, true);
  }
}
