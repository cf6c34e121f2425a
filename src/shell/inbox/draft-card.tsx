/*
 * Shows one draft in one of three states: a spinner while an action runs on it, the ways onward
 * once it is refused, and otherwise a no and a yes. The card keeps no state of its own. What it
 * shows follows from the `draft` it is given, the user's rights and the shared set of busy drafts.
 * Taps go to the functions of `draft-actions`, which report their own errors and may return a
 * route. That route then goes to `follow` or `leaveTo`.
 */
import { type ReactNode } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { scanDraftBookRow } from '@/jobs/peek-draft';
import { type ScanDraft } from '@/jobs/scan-drafts';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck, IconChevronRight, IconClose } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { acceptDraft, discardDraft, peekDraft, rejectDraft, useDraftBusy } from './draft-actions';
import { DraftButton } from './draft-button';
import { draftMeta, draftPubLine, scanAgainRoute } from './draft-rules';
import { type DraftWays, RefusedDraft } from './refused-draft';

/**
 * `DraftWays` brings the two ways off the card. `follow` opens the book for a look before the user
 * decides, and `leaveTo` is for a scan or for the page of a book that was just accepted.
 */
interface DraftCardProps extends DraftWays {
  draft: ScanDraft;
  /** The camera's picture of the book, where there is nothing better. */
  scanShot: string | undefined;
}

/** A scanned book that waits for a yes or a no. */
export function DraftCard({ draft, scanShot, follow, leaveTo }: DraftCardProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  const access = useMyAccess();
  // Looked up by id, so a running action blocks this draft's card and leaves the others usable.
  const busy = useDraftBusy(draft.id);
  // Only the presence of `rejected` matters here. `RefusedNote` reads the outcome inside it.
  const refused = !!draft.rejected;
  // Controls the arrow, the tap on the card and the place of the discard button together. Without
  // a book row to open, the card ignores taps outside its buttons.
  const canPeek = !refused && !busy && !!scanDraftBookRow(draft);

  // A null route means staying here. That is the result of a failed action, of a second tap while
  // the draft is busy, and of a yes to any draft that isn't a `lookup`. No catch is needed, since
  // `once` in `draft-actions` reports a failed job and returns null.
  const then = (go: (route: string) => void, route: Promise<string | null>) =>
    void route.then((to) => to && go(to));
  const peek = () => then(follow, peekDraft(draft));
  // For a pick draft, no means that it was another of the barcode's books, so nothing is rejected
  // and the scanner opens with the draft's id. For a parent, draft `d` with ISBN 979 and no
  // check-in intent leads to `/scan?mode=inventory&pick=979&pickDraft=d`. Drafts of other kinds
  // are rejected on the spot.
  const refuse = () => {
    if (draft.kind === 'pick') leaveTo(scanAgainRoute(draft, access));
    else void rejectDraft(draft);
  };

  // The discard button is 28 wide and gets 10 more on each side for the finger, 48 in all. With
  // the arrow beside it, it moves into the corner and loses that margin, so that the two touch
  // areas don't compete. The cover uses `||`, so an empty address also falls back on the photo.
  return (
    // If the whole card were one control for screen readers, they wouldn't reach its buttons.
    <Pressable accessible={false} onPress={canPeek ? peek : undefined} style={s.card}>
      <View style={s.head}>
        <View style={refused && s.faint}>
          <CoverThumb
            uri={draft.coverUrl || draft.photoUri}
            title={draft.title}
            width={46}
            radius={5}
            scanShot={scanShot}
          />
        </View>
        <View style={s.text}>
          <Text numberOfLines={2} style={[s.title, refused && s.struck]}>
            {draft.title}
          </Text>
          {refused ? <RefusedNote draft={draft} /> : <DraftFacts draft={draft} />}
        </View>
        {/* A pick draft can only be thrown away if the scan has logged or shelved nothing.
            Otherwise the user has to say which of the books it was. */}
        {(refused || (draft.kind === 'pick' && !draft.pick.written)) && !busy && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.capsule.draftDiscard}
            hitSlop={canPeek ? 0 : 10}
            onPress={() => void discardDraft(draft)}
            style={[s.discard, canPeek && s.corner]}
          >
            <IconClose size={14} color={c.ink2} />
          </Pressable>
        )}
        {canPeek && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.capsule.draftOpenBook}
            hitSlop={10}
            onPress={peek}
            style={s.way}
          >
            <IconChevronRight size={18} color={c.chevron} />
          </Pressable>
        )}
      </View>
      <View style={s.buttons}>
        {busy ? (
          <ActivityIndicator color={c.accentText} style={s.spinner} />
        ) : refused ? (
          <RefusedDraft draft={draft} access={access} follow={follow} leaveTo={leaveTo} />
        ) : (
          <>
            <DraftButton
              label={draft.kind === 'pick' ? t.capsule.draftPickOther : t.capsule.confirmNo}
              onPress={refuse}
            />
            <DraftButton
              strong
              label={t.capsule.confirmYes}
              icon={<IconCheck size={16} strokeWidth={2.6} color={c.onChrome} />}
              onPress={() => then(leaveTo, acceptDraft(draft, access.isChild))}
            />
          </>
        )}
      </View>
    </Pressable>
  );
}

/**
 * Fetches its own style, so that both notes below can use it without passing styles on. It sets no
 * line limit, so long notes wrap.
 */
const Line = ({ children }: { children: ReactNode }) => (
  <Text style={useStyles().line}>{children}</Text>
);

/**
 * The first line shows for each refused draft. An outcome of `requeued` or `quota` adds a second
 * one, and with any other outcome the first stands alone.
 */
function RefusedNote({ draft }: { draft: ScanDraft }) {
  const { capsule, quota } = useStrings();
  const outcome = draft.rejected?.outcome;
  return (
    <>
      <Line>{capsule.draftNotThisBook}</Line>
      {outcome === 'requeued' && <Line>{capsule.draftRequeuedNote}</Line>}
      {outcome === 'quota' && <Line>{quota.draftNote}</Line>}
    </>
  );
}

/**
 * Each fact is left out when it is empty. The `!!` is needed because an empty string would
 * otherwise be rendered itself, and React Native accepts strings only inside a `Text`.
 */
function DraftFacts({ draft }: { draft: ScanDraft }) {
  const s = useStyles();
  const t = useStrings();
  const meta = draftMeta(draft, t.capsule);
  const published = draftPubLine(draft, t);
  return (
    <>
      {!!meta && (
        <Text numberOfLines={1} style={s.line}>
          {meta}
        </Text>
      )}
      {!!draft.isbn && (
        <View style={s.isbn}>
          <Text style={s.isbnLabel}>ISBN</Text>
          <Text style={s.isbnCode}>{draft.isbn}</Text>
        </View>
      )}
      {!!published && <Line>{published}</Line>}
    </>
  );
}

/**
 * `struck` and `faint` are laid over the normal look of a refused draft, so `struck` has to come
 * after `title` to win with its colour. `corner` takes the discard button out of the row's flow.
 * `spinner` has the height of a `DraftButton`, 42, which keeps the card from jumping.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    marginBottom: 10,
    padding: 14,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  head: { flexDirection: 'row', gap: 12 },
  faint: { opacity: 0.42 },
  text: { flex: 1, gap: 4 },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 23, color: c.ink },
  struck: { textDecorationLine: 'line-through', color: c.ink3 },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  isbn: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    gap: 6,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
    backgroundColor: c.chipSoft,
  },
  isbnLabel: { fontFamily: Font.semibold, fontSize: 11, lineHeight: 16, color: c.ink3 },
  isbnCode: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink2 },
  discard: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: c.chip,
  },
  /** In the corner above the arrow that opens the book, so that the text keeps its room. */
  corner: { position: 'absolute', top: 0, right: 0, zIndex: 1 },
  way: { alignSelf: 'center' },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 14 },
  spinner: { flex: 1, height: 42 },
}));
