/*
 * Suggests that a book may be a whole set and leads the user on to split it. The card appears only
 * while the hint is open and no search or list of volumes is under way. With a single ISBN it
 * first asks what the title names; without one it goes straight to the ways of splitting. The user
 * can also close the hint, or state that the book is no set, which adds a vote.
 */
import { Pressable, View } from 'react-native';

import { voteNotSet } from '@/api/catalogue-sets';
import { dismissSetHint } from '@/store/set-hints';
import { Card } from '@/ui/card';
import { IconClose } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { type BookPage, useBookPage } from '../page/book-page';
import { CardButton } from '../page/card-button';
import { isSetSettled } from '../page/flags';
import { askHowToSplit, askWhoseIsbn } from './split-asks';

/**
 * Reloads even if the hint couldn't be dismissed, so the page shows what the store really holds:
 * after a failure, the card can still be there.
 */
async function dismiss({ id, reload }: BookPage): Promise<void> {
  await dismissSetHint(id).catch(() => undefined);
  reload();
}

/**
 * The hint is dismissed first, so the card needn't wait for the vote. A failed vote is dropped
 * without a message, and the hint stays dismissed.
 */
async function denySet(page: BookPage): Promise<void> {
  await dismiss(page);
  await voteNotSet(page.id).catch(() => undefined);
}

/** Whether the book's volumes are being looked for, or wait for the user to look them over. */
const isBeingSplit = ({ catalogReading, catalogProposal, aiSplit }: BookPage): boolean =>
  catalogReading || !!catalogProposal || aiSplit.busy || !!aiSplit.proposal;

/** Says that the book may be a whole set, and offers to split it into its volumes. */
export function SetHintCard() {
  const page = useBookPage();
  const { setHint, isbnSingle, run, t } = page;
  const s = useStyles();
  const c = useColors();
  // Splitting may have been started elsewhere on the page. Offering it again during a search, or
  // beside a list that waits to be looked over, would start the same work twice.
  if (!setHint || isSetSettled(page) || isBeingSplit(page)) return null;
  // The texts are renamed to `says` because `setHint` already names the page's hint in this scope.
  const { setHint: says, setIsbn } = t;
  // Both choices lead to `askWhoseIsbn`; the flag tells it whether the title names the set (true)
  // or one book (false), which decides where its answers lead. The cross only dismisses the hint,
  // while the quiet link at the bottom runs `denySet` and so votes as well.
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <Text accessibilityRole="header" style={s.title}>
          {says.title}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={says.dismiss}
          hitSlop={12}
          onPress={() => run(dismiss)}
        >
          <IconClose size={18} color={c.ink3} />
        </Pressable>
      </View>
      <Text style={s.text}>{isbnSingle ? says.nameIntro : says.body}</Text>
      {isbnSingle ? (
        <>
          <Choice
            filled
            label={setIsbn.nameIsSet}
            sub={setIsbn.nameIsSetSub}
            onPress={() => run(askWhoseIsbn, true)}
          />
          <Choice
            label={setIsbn.nameIsOne}
            sub={setIsbn.nameIsOneSub}
            onPress={() => run(askWhoseIsbn, false)}
          />
        </>
      ) : (
        <View style={s.buttons}>
          <CardButton label={says.action} onPress={() => run(askHowToSplit)} />
        </View>
      )}
      <Pressable
        accessibilityRole="button"
        hitSlop={8}
        onPress={() => run(denySet)}
        style={s.quiet}
      >
        <Text style={s.quietText}>{says.notSet}</Text>
      </Pressable>
    </Card>
  );
}

interface ChoiceProps {
  label: string;
  sub: string;
  /**
   * Marks the choice to stand out; without it, the choice has only an outline.
   */
  filled?: boolean;
  onPress: () => void;
}

/**
 * The filled colours must follow the basic ones in each style array to override them. The icon
 * takes its colour as a prop, so it has to be switched separately.
 */
function Choice({ label, sub, filled = false, onPress }: ChoiceProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.choice, filled && s.filled, pressed && s.pressed]}
    >
      <View style={s.choiceTexts}>
        <Text style={[s.label, filled && s.filledText]}>{label}</Text>
        <Text style={[s.sub, filled && s.filledText]}>{sub}</Text>
      </View>
      <MIcon name="chevronRight" size={18} color={filled ? c.onAccent : c.chevron} />
    </Pressable>
  );
}

/**
 * `filled` hides the border by its colour and keeps its width, so that both choices have the same
 * inner space.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  text: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  buttons: { flexDirection: 'row' },
  quiet: { alignSelf: 'flex-end' },
  quietText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.ink3 },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 11,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: c.hairline,
    borderRadius: Radius.inner,
  },
  filled: { borderColor: 'transparent', backgroundColor: c.accent },
  pressed: { opacity: 0.7 },
  choiceTexts: { flex: 1, gap: 1 },
  label: { fontFamily: Font.semibold, fontSize: 14.5, lineHeight: 20, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  filledText: { color: c.onAccent },
}));
