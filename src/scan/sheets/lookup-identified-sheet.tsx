/*
 * Shows the result of reading a cover, in one of two forms. With an identified book, the sheet
 * shows it and asks for a yes. Without one, it says why and, if `onSearchTitle` is given, offers a
 * field to search by title. The main action, the head and the body each choose by `identified`
 * first, so a new kind of result has to be handled in all three.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { Limits } from '@/constants/limits';
import { type UiStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';
import { BottomSheet, type SheetAction } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LookupResult } from '../visit/state';
import { SheetHead } from './sheet-head';

interface LookupIdentifiedSheetProps {
  /** Null while the sheet is closed. */
  found: LookupResult | null;
  onConfirm: () => void;
  /**
   * Offered only beside an identified book; without one, the title field takes its place.
   */
  onManual?: () => void;
  /**
   * If it is left out, there is no field and no search action, and `headOf` picks texts that don't
   * ask for a title.
   */
  onSearchTitle?: (title: string) => void;
  /** The user has closed the sheet without a choice; the result waits on the shot's card. */
  onPark: () => void;
  onClosed: () => void;
}

/** Shows the book that was read off a cover. If none could be read, the title may be typed. */
export function LookupIdentifiedSheet(props: LookupIdentifiedSheetProps) {
  const { found, onConfirm, onManual, onSearchTitle, onPark, onClosed } = props;
  const t = useStrings();
  const s = useStyles();
  // The text is stored with the task it was typed for. A result of another task then starts with
  // an empty field, with no effect needed to reset it.
  const [typed, setTyped] = useState({ taskId: '', title: '' });
  // Typed " Emma " for task a gives "Emma" while a is shown, and '' as soon as b is. The field
  // itself shows the untrimmed text, or a space typed between two words would vanish at once.
  const title = typed.taskId === found?.taskId ? typed.title.trim() : '';
  // The keyboard's search key calls this, too, and isn't held back by the disabled button, so an
  // empty title must be stopped here.
  const search = () => title && onSearchTitle?.(title);
  const identified = found?.identified;

  // Stays null when no book was identified and the title can't be searched; the sheet then has
  // nothing to confirm.
  let action: SheetAction | null = null;
  if (identified) action = { label: t.lookup.aiConfirm, icon: 'check', onPress: onConfirm };
  else if (found && onSearchTitle) {
    const label = t.lookup.aiSearchByTitle;
    action = { label, icon: 'next', disabled: !title, onPress: search };
  }
  // Only the form without a book can have a text field, so only that one makes room for the
  // keyboard.
  return (
    <BottomSheet
      visible={!!found}
      onClose={onPark}
      onClosed={onClosed}
      scroll
      avoidKeyboard={!identified}
      action={action}
      secondary={identified && onManual ? { label: t.lookup.aiManual, onPress: onManual } : null}
    >
      {found && (
        <>
          <SheetHead {...headOf(found, !!onSearchTitle, t)} />
          <View style={s.row}>
            <CoverThumb uri={found.photoUri} width={64} radius={8} />
            {identified ? (
              <View style={s.texts}>
                <Text numberOfLines={3} style={s.title}>
                  {identified.title}
                </Text>
                <Text numberOfLines={2} style={s.line}>
                  {[identified.author, identified.publisher].filter(Boolean).join(' · ')}
                </Text>
                {!!identified.isbn && <Text style={s.isbn}>{`ISBN ${identified.isbn}`}</Text>}
              </View>
            ) : (
              onSearchTitle && (
                <TextField
                  label={t.lookup.aiTitlePh}
                  placeholder={t.lookup.aiTitlePh}
                  maxLength={Limits.search}
                  returnKeyType="search"
                  value={typed.taskId === found.taskId ? typed.title : ''}
                  onChangeText={(next) => setTyped({ taskId: found.taskId, title: next })}
                  onSubmitEditing={search}
                  style={s.field}
                />
              )
            )}
          </View>
        </>
      )}
    </BottomSheet>
  );
}

/**
 * The order decides which reason is shown: an identified book goes first, then the quota, then a
 * photo that wasn't sent. `quota` and `unsent` are themselves the text to show, so an empty string
 * counts as not set.
 */
function headOf(
  { identified, quota, unsent }: LookupResult,
  canSearch: boolean,
  { lookup: t, scan, serverErrors, byHand }: UiStrings,
): { title: string; sub: string } {
  if (identified) return { title: t.aiFoundTitle, sub: t.aiFoundSub };
  if (quota) return { title: scan.quotaTitle, sub: quota };
  if (unsent) return { title: scan.failedTitle, sub: unsent };
  // Reached only if neither reason above applies. The plain function is used and not the hook, as
  // this is no component and returns early above.
  if (!serviceOffers().readsPhotos) {
    const sub = canSearch ? serverErrors.cover_unread : byHand.unknownForChild;
    return { title: scan.failedTitle, sub };
  }
  return { title: t.aiUnknownTitle, sub: canSearch ? t.aiUnknownSub : t.aiUnknownChild };
}

/**
 * `minWidth: 0` lets the field shrink beside the cover, and `tabular-nums` gives the digits of the
 * ISBN equal widths.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  texts: { flex: 1, alignItems: 'flex-start', gap: 4 },
  title: { fontFamily: Font.semibold, fontSize: 17, lineHeight: 23, color: c.ink },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  isbn: {
    marginTop: 4,
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: 9,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.ink2,
    backgroundColor: c.track,
    fontVariant: ['tabular-nums'],
  },
  field: { flex: 1, minWidth: 0 },
}));
