/*
 * Sends complaints about a book or about the people who contributed to it. askToComplain asks
 * which of the two is meant, askComplaintReason asks why, and complain submits the answer and
 * shows a notice. After an accepted complaint about people, the remote facts kept for the page are
 * rewritten to hide them.
 */
import { submitComplaint } from '@/api/contributions';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { IconBookOpen } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';

import { type BookPage } from '../page/book-page';
import { keepRemoteFacts, remoteFactsOf } from '../page/remote-facts';

type Kind = 'book' | 'user';

/** Hides other people's names and faces on this page, after the user has reported one of them. */
function hidePeople(bookId: string): void {
  const { contributors } = remoteFactsOf(bookId);
  if (!contributors) return;
  const first = contributors.first_analysis;
  // Another person's first analysis is cut down to who and when, which drops all other details;
  // any other entry stays as it is. With people_reportable off, askToComplain goes straight to the
  // book's reasons from then on.
  keepRemoteFacts(bookId, {
    contributors: {
      ...contributors,
      first_analysis: first?.who === 'other' ? { who: 'other', at: first.at } : first,
      helper_faces: [],
      people_reportable: false,
    },
  });
}

async function complain({ id, t }: BookPage, kind: Kind, reason: string): Promise<void> {
  const answer = await scopeGuard()(submitComplaint(id, kind, reason));
  const { complaintUserSent, complaintBookSent, complaintNoPeople } = t.contrib;
  if (!answer.ok) return notify(complaintNoPeople);
  notify(kind === 'user' ? complaintUserSent : complaintBookSent);
  // Reached only after an accepted complaint, so a refused one hides nobody.
  if (kind === 'user') hidePeople(id);
}

/**
 * Asks for the reason of a complaint. With `direct`, this is the first question about it, so it
 * gets the general title.
 */
export function askComplaintReason(page: BookPage, kind: Kind, direct = false): void {
  const { canReport, sheets, run, t } = page;
  const { contrib } = t;
  const about = kind === 'user' ? contrib.complaintUser : contrib.complaintBook;
  const reasons = kind === 'user' ? contrib.complaintReasonsUser : contrib.complaintReasonsBook;
  page.ask({
    title: direct ? contrib.complaintTitle : about,
    options: [
      // Wrong data are corrected, not complained of.
      ...(kind === 'book' && canReport
        ? [{ label: contrib.complaintDataError, onPress: () => sheets.open('report') }]
        : []),
      ...Object.entries(reasons).map(([reason, label]) => ({
        label,
        // The key of the entry is submitted and the label only shown, so keys must not vary with
        // the language.
        onPress: () => run(complain, kind, reason),
      })),
    ],
  });
}

export function askToComplain(page: BookPage): void {
  const { contributors, run, t } = page;
  const { contrib } = t;
  // Only the book is left to complain about, so the first question is skipped and the next one
  // takes its title.
  if (!contributors?.people_reportable) return askComplaintReason(page, 'book', true);
  page.ask({
    title: contrib.complaintTitle,
    options: [
      {
        label: contrib.complaintBook,
        sub: contrib.complaintBookSub,
        icon: <IconBookOpen />,
        // Leaves direct at false, so the next dialog is titled by the subject chosen here.
        onPress: () => run(askComplaintReason, 'book'),
      },
      {
        label: contrib.complaintUser,
        sub: contrib.complaintUserSub,
        icon: <MIcon name="person" />,
        onPress: () => run(askComplaintReason, 'user'),
      },
    ],
  });
}
