/*
 * Lets the user confirm that a book's ISBN stands for a whole set, and collects the set's name,
 * its other volumes and what the family has of it. A first check prefills these fields; after a
 * photo of the box, a second question to the service can add further titles. Both ways go through
 * the same form, and neither replaces titles that the user has typed. The button then sends
 * everything with this book as the first volume and passes the result to `onDone`.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { setIsbnCheck, setIsbnConfirm } from '@/api/catalogue-sets';
import { type SetChange } from '@/api/wire/sets';
import { subscribeCatalogPending } from '@/jobs/page-evidence';
import { type Book } from '@/store/books';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCamera, IconCheckCircle, IconChevronRight } from '@/ui/icons';
import { SheetError } from '@/ui/sheet-error';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { useRunning } from '../use-running';
import { Box, Heading, Hint, IsbnLine, NameField, OtherVolumes, StatusLine } from './isbn-parts';
import { addFromBox, haveOf, openCase, prefillSetRows, setTitleIn } from './prefill';
import { useIsbnForm } from './use-isbn-form';

interface SetIsbnSheetProps {
  /**
   * While false, the form gets null in place of the book's id, and the photo callback does
   * nothing.
   */
  visible: boolean;
  /**
   * The title is sent as volume 1 and can't be edited in this sheet.
   */
  book: Pick<Book, 'id' | 'isbn' | 'title' | 'cover_url'>;
  /**
   * Not called while a confirmation is being sent.
   */
  onClose: () => void;
  /** Acts on the service's answer and closes the sheet. If something fails, the sheet shows why. */
  onDone: (change: SetChange, setTitle: string) => Promise<void> | void;
  /** Leads to the camera, for a photo of the back of the box. */
  onShootBox?: () => void;
  /** Drops the question; only there if a photo of the box has raised it. */
  onDiscard?: () => void;
}

/** The book's ISBN is that of a whole set, of which this is the first book. */
export function SetIsbnSheet(props: SetIsbnSheetProps) {
  const { visible, book, onClose, onDone, onShootBox, onDiscard } = props;
  const { setIsbn: t, common } = useStrings();
  const s = useStyles();
  const form = useIsbnForm({
    bookId: visible ? book.id : null,
    startsWith: 'all',
    check: setIsbnCheck,
    // The title and ownership of a request that is still open come before the service's own
    // suggestion. The rows are changed through a function, so that titles typed during the check
    // are seen and kept.
    onAnswer(answer) {
      form.suggestName(setTitleIn(answer));
      form.list.change((rows) => prefillSetRows(rows, answer));
      form.suggestHave(haveOf(answer));
    },
  });
  const { answer, checking, list, sending } = form;

  // `isReading` switches the photo card to its spinner. The callback asks the service again but
  // merges the answer differently from the first check: it adds to a filled list instead of
  // leaving it alone. With 'Mine' typed and 'mine' and 'Owl' suggested, the list becomes 'Mine',
  // 'Owl'.
  const isReading = useRunning(subscribeCatalogPending, book.id, () => {
    if (!visible) return;
    void form.ask((found) => {
      // Takes the suggested title directly, because `setTitleIn` would prefer the title of an open
      // request to the new one.
      form.suggestName(found.suggest_title ?? '');
      list.change((rows) => addFromBox(rows, found.suggest_volumes));
    });
  });

  const setTitle = form.name.trim();
  const isAutomatic = answer?.verdict === 'auto';
  const canShoot = !!onShootBox && !checking;
  // The large photo card and the last hint depend on this, the small link beside the heading only
  // on `canShoot`. An automatic verdict therefore removes the card but leaves the link.
  const offersPhoto = canShoot && !isAutomatic;
  // A missing name comes first, whatever the verdict. During the check the button reads as it does
  // for an automatic verdict.
  const label = !setTitle ? t.needName : isAutomatic || checking ? t.confirm : t.submit;
  // `self_no` 1 points at the first entry of `volumes`, so this book's title has to stay in front
  // of the others.
  const submit = () =>
    form.send(
      () =>
        setIsbnConfirm(book.id, {
          set_title: setTitle,
          volumes: [book.title, ...form.others],
          self_no: 1,
          have: form.have,
        }),
      (change) => onDone(change, setTitle),
    );
  const close = () => !sending && onClose();

  // Shows one note at most, and the order decides which: an open request, for example, hides
  // `holder_title` and `same_title` even if the answer has them.
  const status = () => {
    if (checking) return <StatusLine busy>{t.checking}</StatusLine>;
    if (openCase(answer)) return <StatusLine>{t.pendingNote}</StatusLine>;
    if (answer?.holder_title) return <StatusLine>{t.holderNote(answer.holder_title)}</StatusLine>;
    return answer?.same_title ? <StatusLine>{t.sameTitle(book.title)}</StatusLine> : null;
  };

  // While a photo is being read, the card shows even after an automatic verdict, but can't be
  // pressed. The note that a photo is there appears only in place of the card. With `onDiscard`,
  // the second button drops the question, and cancelling moves to `dismiss`; both are blocked
  // while sending.
  return (
    <BottomSheet
      visible={visible}
      onClose={close}
      scroll
      avoidKeyboard
      action={{
        label,
        icon: 'check',
        busy: sending,
        disabled: !setTitle || sending,
        onPress: () => void submit(),
      }}
      dismiss={onDiscard && { label: common.cancel, icon: 'close', onPress: close }}
      secondary={
        onDiscard
          ? { label: t.discard, onPress: () => !sending && onDiscard() }
          : { kind: 'dismiss', label: common.cancel, onPress: close }
      }
    >
      <SheetTitle style={s.title}>{t.sheetTitle}</SheetTitle>
      {status()}
      {offersPhoto || isReading ? (
        <PhotoCard isReading={isReading} disabled={sending || isReading} onPress={onShootBox} />
      ) : (
        answer?.photo && <PhotoTaken />
      )}
      <Box>
        <NameField form={form} label={t.setName} placeholder={t.setNamePh} />
        <IsbnLine isbn={answer?.isbn ?? book.isbn} />
      </Box>
      <Heading
        beside={
          canShoot &&
          !isReading && (
            <Pressable
              accessibilityRole="button"
              disabled={sending}
              hitSlop={10}
              onPress={onShootBox}
            >
              <Text style={s.link}>{t.listBtn}</Text>
            </Pressable>
          )
        }
      >
        {t.volumes}
      </Heading>
      <View style={s.own}>
        <Text style={s.number}>1</Text>
        <CoverThumb uri={book.cover_url} title={book.title} width={22} radius={3} />
        <Text numberOfLines={2} style={s.ownTitle}>
          {book.title}
        </Text>
        <Text style={s.tag}>{t.thisOne}</Text>
      </View>
      <OtherVolumes form={form} onlyThis={t.haveThis(book.title)} />
      {!!form.error && <SheetError>{form.error}</SheetError>}
      <Hint>{t.footer(book.title)}</Hint>
      {offersPhoto && <Hint>{t.footerNoPhoto}</Hint>}
    </BottomSheet>
  );
}

interface PhotoCardProps {
  isReading: boolean;
  /**
   * True while the form is sending or a photo is being read.
   */
  disabled: boolean;
  /**
   * Without it the card can't be pressed; the sheet then shows the card only while a photo is
   * being read.
   */
  onPress?: () => void;
}

function PhotoCard({ isReading, disabled, onPress }: PhotoCardProps) {
  const { setIsbn: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled || !onPress}
      onPress={onPress}
      style={s.photo}
    >
      {isReading ? (
        <>
          <ActivityIndicator size="small" color={c.accent} />
          <Text style={s.photoTitle}>{t.boxReading}</Text>
        </>
      ) : (
        <>
          <IconCamera size={22} color={c.accentText} />
          <View style={s.texts}>
            <Text style={s.photoTitle}>{t.boxCard}</Text>
            <Text style={s.photoText}>{t.boxCardSub}</Text>
          </View>
          <IconChevronRight size={16} color={c.chevron} />
        </>
      )}
    </Pressable>
  );
}

/**
 * Looks like the photo card but is a plain view without a press action. After an automatic
 * verdict, another photo can still be started from the link beside the heading.
 */
function PhotoTaken() {
  const { setIsbn: t } = useStrings();
  const s = useStyles();
  const { accentText } = useColors();
  return (
    <View style={s.photo}>
      <IconCheckCircle size={22} color={accentText} />
      <View style={s.texts}>
        <Text style={s.photoTitle}>{t.boxGot}</Text>
        <Text style={s.photoText}>{t.boxGotSub}</Text>
      </View>
    </View>
  );
}

/**
 * `texts` and `ownTitle` take the free width of their rows, so icons, cover and tag keep their
 * size and long titles wrap.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 6 },
  photo: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 6,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  texts: { flex: 1, gap: 2 },
  photoTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
  photoText: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  own: { minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 10 },
  number: {
    width: 22,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
  },
  ownTitle: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  tag: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.accentText },
}));
