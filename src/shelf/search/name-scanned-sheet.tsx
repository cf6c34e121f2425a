/*
 * Lets the user correct a picked title and author, then hands the trimmed result to the parent. A
 * new draft is copied into local state while rendering, and edits stay local until they are
 * confirmed. The parent opens and closes the sheet through `draft` alone. The copy outlives the
 * draft, so the fields keep their content while the sheet closes.
 */
import { useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type NamingPick } from './found-cards';

interface NameScannedSheetProps {
  /** Null hides the sheet. */
  draft: NamingPick | null;
  scanIsbn: string;
  /**
   * Takes precedence over the cover of the picked book.
   */
  photoUri: string | null;
  busy?: boolean;
  onClose: () => void;
  /** `changed`: the user wrote something else than what was picked. */
  onConfirm: (title: string, author: string | null, changed: boolean) => void;
  onClosed: () => void;
}

/**
 * Missing, empty and blank text all become null, so an author field left empty equals an author
 * that was never known.
 */
const trimmed = (text: string | null | undefined) => text?.trim() || null;

/** A last look at title and author before a barcode gets its name. */
export function NameScannedSheet(props: NameScannedSheetProps) {
  const { draft, scanIsbn, photoUri, busy = false, onClose, onConfirm, onClosed } = props;
  const { nameScan: t } = useStrings();
  const s = useStyles();
  // The draft that last filled the fields. It also serves as the yardstick for whether the user
  // has changed anything.
  const [loaded, setLoaded] = useState<NamingPick | null>(null);
  const [title, setTitle] = useState('');
  const [author, setAuthor] = useState('');
  const authorField = useRef<TextInput>(null);
  // Setting state during render makes React render again before it shows anything, so the old
  // book's text never appears under a new draft. Storing the draft in `loaded` ends the
  // repetition. Drafts are compared by identity, so the same object doesn't overwrite edits.
  if (draft && draft !== loaded) {
    setLoaded(draft);
    setTitle(draft.title);
    setAuthor(draft.author ?? '');
  }

  const confirm = () => {
    const name = title.trim();
    if (!name || busy) return;
    // Spaces at the ends don't count as a change. A pick of "Heidi " without an author, confirmed
    // as "Heidi" with an empty author field, gives `changed` as false.
    const isPicked = name === loaded?.title.trim() && trimmed(author) === trimmed(loaded.author);
    onConfirm(name, trimmed(author), !isPicked);
  };
  return (
    <BottomSheet
      visible={draft !== null}
      onClose={() => !busy && onClose()}
      onClosed={onClosed}
      closeX
      scroll
      avoidKeyboard
      action={{ label: t.confirm, icon: 'check', disabled: !title.trim(), busy, onPress: confirm }}
    >
      <SheetTitle>{t.title}</SheetTitle>
      <Text style={s.isbn}>{t.isbn(scanIsbn)}</Text>
      <View style={s.row}>
        <CoverThumb uri={photoUri ?? loaded?.cover ?? null} title={title} width={64} radius={8} />
        <View style={s.fields}>
          <TextField
            label={t.titlePh}
            placeholder={t.titlePh}
            maxLength={Limits.bookTitle}
            returnKeyType="next"
            submitBehavior="submit"
            value={title}
            onChangeText={setTitle}
            onSubmitEditing={() => authorField.current?.focus()}
          />
          <TextField
            ref={authorField}
            label={t.authorPh}
            placeholder={t.authorPh}
            maxLength={Limits.bookTitle}
            returnKeyType="done"
            value={author}
            onChangeText={setAuthor}
          />
        </View>
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  isbn: {
    alignSelf: 'flex-start',
    marginTop: 10,
    paddingHorizontal: 10,
    borderRadius: Radius.chip,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 24,
    fontVariant: ['tabular-nums'],
    color: c.ink2,
    backgroundColor: c.chipSoft,
  },
  row: { flexDirection: 'row', gap: 14, marginTop: 14 },
  fields: { flex: 1, gap: 10 },
}));
