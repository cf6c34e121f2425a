/*
 * Turns what is known of a book's contributors into the props of ContribCard. Names and photos are
 * looked up among the family's children and members, entries are reduced to one for each kind, and
 * a long press is offered only where a complaint is possible. Everything is read from the state of
 * the book page.
 */
import { router } from 'expo-router';

import { type Contributor } from '@/api/books';
import { signerLabel } from '@/api/family-members';

import { type BookPage, useBookPage } from '../page/book-page';
import { askComplaintReason } from '../report/complaints';
import { ContribCard, type ContribFirst } from './contrib-card';

/** What the page calls somebody who has helped. */
export function contribNameOf({ kids, members, t }: BookPage, person: Contributor): string {
  const { you, aParent, aParentOptedOut } = t.contrib;
  if (person.who === 'me') return you;
  if (person.who === 'family') {
    // A child that is found gives the name, then the member's label, and failing both the word for
    // a parent.
    const kid = kids.find(({ id }) => id === person.child_id);
    const signed = { user_id: person.user_id ?? null, user_name: null };
    return kid?.name ?? signerLabel(signed, members) ?? aParent;
  }
  // An empty name counts as none too, which ?? would let through.
  return person.name || (person.anon === 'opted_out' ? aParentOptedOut : aParent);
}

function firstOf(page: BookPage): ContribFirst | null {
  const { contributors, kids, members, myUserId } = page;
  const first = contributors?.first_analysis;
  if (!first) return null;
  const photoOf = () => {
    // The picture of somebody outside the family appears only together with a name.
    if (first.who === 'other') return first.name ? first.avatar : null;
    const kid = kids.find(({ id }) => id === first.child_id);
    // The child settles it: one without a picture gets none, not that of a parent.
    if (kid) return kid.avatar_url;
    const userId = first.who === 'me' ? myUserId : first.user_id;
    return first.no_face ? null : members.find(({ id }) => id === userId)?.avatar_url;
  };
  return {
    who: first.who,
    name: contribNameOf(page, first),
    photo: photoOf() ?? null,
    anon: first.who === 'other' && !first.name,
    at: first.at,
    reach: first.reach,
  };
}

export function Contributors() {
  const page = useBookPage();
  const { contributors, canComplain, run } = page;
  if (!contributors) return null;
  const { mine, helpers, helper_faces: faces, first_analysis: first } = contributors;
  // Several entries may share a kind, but the card has one chip for each, naming whoever comes
  // first in the list. The search below finds an entry every time, since the kinds come from the
  // same list.
  const kinds = [...new Set(mine.map(({ kind }) => kind))];
  return (
    <ContribCard
      first={firstOf(page)}
      mine={kinds.map((kind) => ({
        kind,
        who: contribNameOf(
          page,
          mine.find((entry) => entry.kind === kind)!,
        ),
      }))}
      helpers={helpers}
      helperFaces={faces}
      onLongPressFirst={
        canComplain && first?.reportable ? () => run(askComplaintReason, 'user', true) : undefined
      }
      onOpenContrib={() => router.push('/contributions')}
    />
  );
}
