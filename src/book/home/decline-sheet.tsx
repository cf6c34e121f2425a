/*
 * Collects a reason and an optional note for turning down a child's wish, and sends them off. Both
 * are kept in the component's state until the action runs, and the page comes along through `run`.
 * The sheet closes itself only after the answer has gone through.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { Limits } from '@/constants/limits';
import { WISH_DECLINE_REASONS, type WishDeclineReason } from '@/store/wishlist';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FilterChip } from '@/ui/filter-chip';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles } from '@/ui/theme';

import { type BookPage, useBookPage, useSheet } from '../page/book-page';
import { SheetHead } from '../page/sheet-head';
import { declineWish, wishingChild } from './wish-actions';

/**
 * `done` comes after the `await`, so if `declineWish` throws, the sheet stays open and the note is
 * still there for another try.
 */
async function send(page: BookPage, reason: WishDeclineReason, note: string, done: () => void) {
  await declineWish(page, reason, note);
  done();
}

/** Tells a child why it doesn't get the book yet. */
export function DeclineSheet() {
  const page = useBookPage();
  const { run, t } = page;
  const { visible, close } = useSheet('decline');
  const s = useStyles();
  // One reason is chosen from the start, so there is no case without a reason to handle when
  // sending.
  const [reason, setReason] = useState<WishDeclineReason>('later');
  const [note, setNote] = useState('');
  const { sheetTitle, sheetReason, sheetNotePh, sheetSend, reasons } = t.wishReview;
  // Clears the note, so that it can't slip into the answer to a later wish. The reason stays as
  // chosen. Cancelling goes past this function and keeps the note as a draft.
  const sent = () => {
    setNote('');
    close();
  };
  return (
    <BottomSheet
      visible={visible}
      onClose={() => close()}
      scroll
      avoidKeyboard
      action={{
        label: sheetSend,
        icon: 'check',
        // `run` puts the page in front of these arguments, which gives the order that `send`
        // expects.
        onPress: () => run(send, reason, note, sent),
      }}
      secondary={{ kind: 'dismiss', label: t.common.cancel, onPress: () => close() }}
    >
      <SheetHead title={sheetTitle(wishingChild(page) ?? '')} />
      <Text style={s.label}>{sheetReason}</Text>
      <View style={s.reasons}>
        {WISH_DECLINE_REASONS.map((one) => (
          <FilterChip
            key={one}
            label={reasons[one]}
            active={one === reason}
            onPress={() => setReason(one)}
          />
        ))}
      </View>
      <TextField
        multiline
        label={sheetNotePh}
        placeholder={sheetNotePh}
        maxLength={Limits.wishReplyNote}
        value={note}
        onChangeText={setNote}
        style={s.note}
      />
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  label: {
    marginTop: 14,
    marginBottom: 10,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
  },
  reasons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  note: { minHeight: 84, marginTop: 16, paddingVertical: 12, textAlignVertical: 'top' },
}));
