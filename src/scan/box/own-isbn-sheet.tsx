import { View } from 'react-native';

import { BottomSheet } from '@/ui/bottom-sheet';
import { IconArchiveBox } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../sheets/sheet-head';

export interface OwnIsbn {
  /** The number on the box; empty when there was no box to scan. */
  isbn: string;
  /** The book that this phone knows under that number. */
  title: string | null;
}

interface OwnIsbnSheetProps {
  answer: OwnIsbn | null;
  bookTitle: string;
  onDone: () => void;
  onKeepScanning: () => void;
  /** Opens the scanner, with which the user can put the box on the shelf. */
  onStock?: () => void;
}

/** Tells the user that the book's number is its own, not that of the whole set. */
export function OwnIsbnSheet(props: OwnIsbnSheetProps) {
  const { answer, bookTitle, onDone, onKeepScanning, onStock } = props;
  const { setIsbn: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  return (
    <BottomSheet
      visible={!!answer}
      onClose={onKeepScanning}
      action={answer && { label: t.ok, icon: 'check', onPress: onDone }}
      dismiss={answer && { label: t.keepScanning, icon: 'close', onPress: onKeepScanning }}
      secondary={answer?.isbn && onStock ? { label: t.goInventory, onPress: onStock } : null}
    >
      {answer && (
        <>
          <SheetHead title={answer.isbn ? t.ownIsbnTitle : t.ownIsbnEach(bookTitle)} />
          {!!answer.isbn && (
            <>
              <View style={s.box}>
                <IconArchiveBox size={20} color={c.ink2} />
                <View style={s.texts}>
                  {answer.title && (
                    <Text numberOfLines={1} style={s.title}>
                      {answer.title}
                    </Text>
                  )}
                  <Text style={s.isbn}>{answer.isbn}</Text>
                </View>
              </View>
              <Text style={s.body}>{t.ownIsbnBody(bookTitle)}</Text>
            </>
          )}
        </>
      )}
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  texts: { flex: 1, gap: 1 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  isbn: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
    fontVariant: ['tabular-nums'],
  },
  body: { marginTop: 12, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
}));
