/*
 * Lets the user say which book inside a set an ISBN belongs to, and sends that to the service. The
 * answer to a first check decides the layout: with a list of volumes the user ticks one, or ticks
 * "other" and types a name; without a list the user types the name and may add the set's other
 * volumes. Tick and typed name are reduced to a single `title`, which enables the button and is
 * both sent and passed to `onDone`.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { isbnToVolumeCheck, isbnToVolumeConfirm } from '@/api/catalogue-sets';
import { type SetChange } from '@/api/wire/sets';
import { type Book } from '@/store/books';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetError } from '@/ui/sheet-error';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { Box, Heading, Hint, IsbnLine, NameField, OtherVolumes, StatusLine } from './isbn-parts';
import { openCase, prefillVolume } from './prefill';
import { useIsbnForm } from './use-isbn-form';

/**
 * The value of `pick` for a volume that isn't listed. `prefillVolume` returns the same literal, so
 * the two have to stay equal.
 */
const OTHER = 'other';

interface IsbnToVolumeSheetProps {
  /**
   * While false, the form gets null in place of the book's id.
   */
  visible: boolean;
  book: Pick<Book, 'id' | 'isbn' | 'title'>;
  /** True if the book is known as a set, false if as a single book. */
  split: boolean;
  /**
   * Not called while a confirmation is being sent.
   */
  onClose: () => void;
  /** Acts on the service's answer and closes the sheet. If something fails, the sheet shows why. */
  onDone: (change: SetChange, volumeTitle: string) => Promise<void> | void;
}

/** The ISBN belongs to one book inside the set: which one? */
export function IsbnToVolumeSheet(props: IsbnToVolumeSheetProps) {
  const { visible, book, split, onClose, onDone } = props;
  const { setIsbn: t, common } = useStrings();
  const s = useStyles();
  // The id of the ticked volume, `OTHER`, or null as long as nothing is ticked.
  const [pick, setPick] = useState<string | null>(null);
  const form = useIsbnForm({
    bookId: visible ? book.id : null,
    startsWith: 'this',
    check: isbnToVolumeCheck,
    onReset: () => setPick(null),
    // Runs when the check has answered. For a known set, "other" can be ticked before that, so an
    // existing tick wins over the proposed one. `found.rows` is a function of the current rows,
    // which lets it keep titles typed in the meantime. The callback uses `form`, so it must not
    // run before the hook has returned.
    onAnswer(answer) {
      const found = prefillVolume(answer);
      setPick((picked) => picked ?? found.pick);
      form.suggestName(found.name);
      form.list.change(found.rows);
      form.suggestHave(found.have);
    },
  });
  const { answer, checking, sending } = form;

  const volumes = answer?.volumes ?? [];
  // A known set gets the list at once, at first with "other" as its sole choice. A single book
  // gets it only if the answer names volumes.
  const picks = split || volumes.length > 0;
  const typed = form.name.trim();
  const picked = volumes.find(({ id }) => id === pick)?.title ?? '';
  // With a list and 'fox' ticked, this is that volume's title, even if a name was typed earlier.
  // With "other" ticked or no list, it is the trimmed name. If nothing is ticked in the list it is
  // blank, which disables the button.
  const title = picks && pick !== OTHER ? picked : typed;

  // During the check the button already reads as it does for an automatic verdict, and changes to
  // the submit text if the answer is a different one. Without a title it says what is missing, a
  // tick or a name.
  const label = () => {
    if (title) return answer?.verdict === 'auto' || checking ? t.volConfirm : t.submit;
    return picks && pick !== OTHER ? t.volNeedPick : t.volNeedName;
  };
  // From the list only the one title is sent; otherwise it is followed by the other volumes.
  // Either way it comes first, which is what `self_no` 1 says, as that number counts from 1.
  const submit = () =>
    form.send(
      () =>
        isbnToVolumeConfirm(book.id, {
          volumes: picks ? [title] : [title, ...form.others],
          self_no: 1,
          have: form.have,
        }),
      (change) => onDone(change, title),
    );
  const close = () => !sending && onClose();

  // The name field takes the focus only in the list layout, where it appears once "other" is
  // picked. The note that the name was suggested goes as soon as the trimmed text differs from the
  // suggestion.
  return (
    <BottomSheet
      visible={visible}
      onClose={close}
      scroll
      avoidKeyboard
      action={{
        label: label(),
        icon: 'check',
        busy: sending,
        disabled: !title || sending,
        onPress: () => void submit(),
      }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: close }}
    >
      <SheetTitle style={s.title}>{t.volSheetTitle}</SheetTitle>
      {checking && <StatusLine busy>{t.checking}</StatusLine>}
      {!checking && openCase(answer) && <StatusLine>{t.pendingNote}</StatusLine>}
      {picks && (
        <>
          <Heading>{t.volPick}</Heading>
          <View accessibilityRole="radiogroup" accessibilityLabel={t.volPick} style={s.choices}>
            {volumes.map((volume) => (
              <Choice
                key={volume.id}
                title={volume.title}
                taken={volume.has_isbn ? t.volHasIsbn : null}
                checked={pick === volume.id}
                disabled={sending}
                onPress={() => setPick(volume.id)}
              />
            ))}
            <Choice
              title={t.volPickOther}
              checked={pick === OTHER}
              disabled={sending}
              onPress={() => setPick(OTHER)}
            />
          </View>
        </>
      )}
      <Box>
        {(!picks || pick === OTHER) && (
          <NameField form={form} label={t.volName} placeholder={t.volNamePh} autoFocus={picks} />
        )}
        <IsbnLine isbn={answer?.isbn ?? book.isbn} tag={t.volIsbnMoved} />
        {!checking && !!typed && answer?.suggest_volume === typed && <Hint>{t.volSuggested}</Hint>}
      </Box>
      <Heading>{t.volSetLabel}</Heading>
      <Text style={s.set}>{book.title}</Text>
      <Hint>{t.volSetNoIsbn}</Hint>
      {!picks && (
        <>
          <Heading>{t.volOthers}</Heading>
          <OtherVolumes form={form} onlyThis={typed ? t.haveThis(typed) : t.volHaveThisPlain} />
        </>
      )}
      {!!form.error && <SheetError>{form.error}</SheetError>}
      <Hint>{(picks ? t.volFooterSet : t.volFooter)(title || undefined)}</Hint>
    </BottomSheet>
  );
}

interface ChoiceProps {
  title: string;
  /** Why the volume can't be chosen; null if it can. */
  taken?: string | null;
  checked: boolean;
  disabled: boolean;
  onPress: () => void;
}

/**
 * A taken volume stays in the list, dimmed and with its reason, but can't be pressed.
 * `prefillVolume` passes over volumes with an ISBN as well, so they aren't ticked by the prefill
 * either.
 */
function Choice({ title, taken = null, checked, disabled, onPress }: ChoiceProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={checked}
      disabled={disabled || !!taken}
      onPress={onPress}
      style={[s.choice, !!taken && s.taken]}
    >
      <View style={[s.mark, checked && s.marked]} />
      <Text numberOfLines={2} style={s.choiceTitle}>
        {title}
      </Text>
      {!!taken && <Text style={s.reason}>{taken}</Text>}
    </Pressable>
  );
}

/**
 * The radio mark is drawn by its border alone: at 20 wide, a border of 2 leaves a ring, and one of
 * 6 leaves a dot of 8 in the middle.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 6 },
  choices: { borderRadius: Radius.inner, overflow: 'hidden', backgroundColor: c.surface },
  choice: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  taken: { opacity: 0.5 },
  mark: { width: 20, height: 20, borderRadius: 10, borderWidth: 2, borderColor: c.ink4 },
  marked: { borderWidth: 6, borderColor: c.accent },
  choiceTitle: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  reason: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  set: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.ink },
}));
