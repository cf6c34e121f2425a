import { openRoute } from '@/ui/open-route';
import { useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { notify } from '@/capsule';
import { SET_NONE } from '@/lib/shelf-fold';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';
import { getBook } from '@/store/books';
import { setShelfSetId } from '@/store/set-shelving';
import { isOnShelf } from '@/store/shelf';
import { sync } from '@/sync';

import { type LenderPick } from '../lenders/use-lender-picker';
import { noteShelfDeclined } from './leave-ask';
import { FocusReturn, PathReturn } from './preview-return';
import { askRows, loadSetAsk, type SetAsk } from './set-ask';
import { SetShelfSheet } from './set-shelf-sheet';
import { type AskedBook, ShelfAskSheet, type ShelveHow } from './shelf-ask-sheet';
import { shelveFromAsk, shelveSetPick } from './shelve';

export interface ShelfAskRequest {
  /** Another number for each question, so that each begins afresh. */
  n: number;
  bookId: string;
  /** What the main button shelves when no set is in question. */
  target: string;
  set: SetAsk | null;
  book?: AskedBook;
  borrowable?: boolean;
  /** The book is on the shelf, and only its set is in question. */
  assign?: boolean;
  currentSetId?: string | null;
}

export type ShelfAskOutcome = 'shelved' | 'declined';

interface ShelfAskFlowProps {
  request: ShelfAskRequest | null;
  /** Called when the last sheet has closed and the answer is carried out. Then clear `request`. */
  onDone: (outcome: ShelfAskOutcome) => void;
  /** Whether the question lies over all pages instead of belonging to one. */
  host?: boolean;
}

/** Asks whether and how a book goes on the shelf, and does it. */
export const ShelfAskFlow = ({ request, ...props }: ShelfAskFlowProps) =>
  request && <OneAsk key={request.n} request={request} {...props} />;

/** What is open. `left`: the question is closing, and `to` says what opens after it, if any. */
type Step =
  | { at: 'ask' }
  | { at: 'left'; to: { preview: string } | { volumesOf: SetAsk } | null }
  | { at: 'preview'; setId: string }
  | { at: 'volumes'; row: SetAsk; open: boolean };

function OneAsk({
  request,
  onDone,
  host = false,
}: ShelfAskFlowProps & { request: ShelfAskRequest }) {
  const { bookId, target, assign = false } = request;
  const [set, setSet] = useState(request.set);
  const [step, setStep] = useState<Step>({ at: 'ask' });
  /** Counts how often the question has been asked. Each time gets a new sheet. */
  const [turn, setTurn] = useState(0);
  const shelving = useShelving();
  const begin = useLive();

  const end = async () => {
    const isLive = begin();
    const outcome = await shelving.outcome();
    if (isLive()) onDone(outcome);
  };
  const decline = () => {
    if (!assign) noteShelfDeclined(bookId, target);
  };
  const leave = (to: Extract<Step, { at: 'left' }>['to'] = null) => setStep({ at: 'left', to });

  /** Closes the open sheet. This doesn't count as a no, so the question may come again. */
  const giveWay = () => (step.at === 'volumes' ? setStep({ ...step, open: false }) : leave());

  const shelve = (lender: LenderPick | null, how: ShelveHow, setId?: string) => {
    const row = askRows(set).find((one) => one.setId === setId) ?? set;
    const picksSet = how === 'pick' && !lender && row;
    if (assign && row) {
      shelving.start(() => fileUnder(row.volumeId, picksSet ? row.setId : SET_NONE));
    } else if (picksSet) return leave({ volumesOf: row });
    else shelving.start(() => shelveFromAsk(row?.volumeId ?? target, lender, row !== null));
    leave();
  };

  const goOn = () => {
    if (step.at !== 'left') return;
    const { to } = step;
    if (!to) void end();
    else if ('volumesOf' in to) setStep({ at: 'volumes', row: to.volumesOf, open: true });
    else {
      setStep({ at: 'preview', setId: to.preview });
      openRoute(`/book/${to.preview}`);
    }
  };

  const comeBack = useHandler(async () => {
    if (step.at !== 'preview') return;
    setStep({ at: 'left', to: null });
    const isLive = begin();
    const book = await getBook(bookId).catch(() => null);
    const isShelved = async (id: string | null | undefined) =>
      !!id && (await isOnShelf(id).catch(() => false));
    const answered =
      !assign &&
      ((await isShelved(bookId)) ||
        (await isShelved(book?.parent_id)) ||
        (await isShelved(step.setId)));
    if (answered) return isLive() ? onDone('shelved') : undefined;
    const asked = book && (await loadSetAsk(book, { all: assign }));
    if (!isLive()) return;
    if (asked) setSet(asked);
    setTurn(turn + 1);
    setStep({ at: 'ask' });
  });
  const signal = () => void comeBack().catch(() => {});

  return (
    <>
      <ShelfAskSheet
        key={turn}
        visible={step.at === 'ask'}
        set={set}
        book={request.book}
        borrowable={request.borrowable}
        assign={assign}
        currentSetId={request.currentSetId}
        onShelve={shelve}
        onPreview={(setId) => leave({ preview: setId })}
        onDismiss={() => {
          decline();
          leave();
        }}
        onClosed={goOn}
      />
      {step.at === 'volumes' && (
        <SetShelfSheet
          visible={step.open}
          setId={step.row.setId}
          preselectRest
          focusId={step.row.volumeId}
          onClose={() => {
            decline();
            setStep({ ...step, open: false });
          }}
          onConfirm={(volumeIds, whole) => {
            const { setId, volumeId } = step.row;
            const isPinned = askRows(set).length > 1;
            shelving.start(() => shelveSetPick(setId, volumeIds, whole, volumeId, isPinned));
            setStep({ ...step, open: false });
          }}
          onClosed={() => void end()}
        />
      )}
      {host ? (
        <PathReturn away={step.at === 'preview'} onReturn={signal} onLeave={giveWay} />
      ) : (
        <FocusReturn onReturn={signal} />
      )}
    </>
  );
}

async function fileUnder(bookId: string, setId: string): Promise<void> {
  await setShelfSetId([bookId], setId);
  void sync();
}

/** Changes the shelf while the sheet closes. If that fails, a notice says so. */
function useShelving() {
  const work = useRef<Promise<ShelfAskOutcome>>(Promise.resolve('declined'));
  return {
    start(act: () => Promise<void>) {
      work.current = act().then(
        () => 'shelved',
        (error) => {
          console.warn('[shelf ask]', error);
          notify(errorText(error), { tone: 'error' });
          return 'declined';
        },
      );
    },
    outcome: () => work.current,
  };
}
