/*
 * Offers the ways forward for a book that no catalogue could name: photograph its pages,
 * photograph its cover, or type the name. IdentificationCard picks one body from the flags of the
 * shared book page, and the bodies read that same page through useBookPage instead of taking it as
 * a prop. Nothing is stored here: a press opens a sheet, the scan route or the inbox, and the card
 * changes when the page's state does. Page photos pass through stages: being read, then either a
 * draft to confirm or an error with a request for new photos.
 */
import { router } from 'expo-router';
import { type ReactElement } from 'react';
import { ActivityIndicator, Pressable, ScrollView, View } from 'react-native';

import { requestInbox } from '@/capsule';
import { Card } from '@/ui/card';
import { IconCamera, IconInfo, IconList, IconPencil } from '@/ui/icons';
import { Image } from '@/ui/image';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type BookPage, useBookPage } from '../page/book-page';
import { CardButton } from '../page/card-button';
import { isBookCode } from '../page/flags';

/**
 * Size of the icons that head a message, just under the 21 points of the title line they stand
 * beside.
 */
const LEAD = 20;

/** Ways to find out which book this is, when no catalogue knows its number. */
export function IdentificationCard() {
  const page = useBookPage();
  const { book, onShelf, access, unidentifiedIdle, offShelfEvidenceOk, readsPhotos } = page;
  const s = useStyles();
  // Without photo reading neither camera way makes sense, so that test comes before the choice
  // between pages and cover.
  if (!unidentifiedIdle) return null;
  if (!readsPhotos) return <ByHand />;
  // Pages are asked for only when isBookCode accepts the book's number, and a book that is not on
  // the shelf also needs offShelfEvidenceOk. A child gets the cover card even when both hold.
  const takesPages = isBookCode(book.isbn) && (onShelf || offShelfEvidenceOk);
  if (takesPages && !access.isChild) return <ByPages />;
  return (
    <Card style={[s.card, s.tinted]}>
      <ByCover />
    </Card>
  );
}

/**
 * A child sees only a hint here, as the button that opens the name sheet is left out for them.
 */
function ByHand() {
  const { access, sheets, t } = useBookPage();
  const s = useStyles();
  const { onAccent } = useColors();
  return (
    <Card style={[s.card, s.tinted]}>
      <Text style={s.text}>{access.isChild ? t.byHand.pageHintForChild : t.byHand.pageHint}</Text>
      {!access.isChild && (
        <View style={s.buttons}>
          <CardButton
            label={t.unidentifiedManual}
            icon={<IconPencil size={17} color={onAccent} />}
            onPress={() => sheets.open('name')}
          />
        </View>
      )}
    </Card>
  );
}

/**
 * Returns a bare fragment, since IdentificationCard wraps it in the tinted card. Typing the name
 * is kept from children, while the cover photo is open to them too, because scanCover picks a
 * separate mode for a child.
 */
function ByCover() {
  const { access, sheets, run, t } = useBookPage();
  const s = useStyles();
  const { onAccent } = useColors();
  return (
    <>
      <Text style={s.text}>{t.unidentifiedHint}</Text>
      <View style={s.buttons}>
        <CardButton
          label={t.unidentifiedAction}
          icon={<IconCamera size={17} color={onAccent} />}
          onPress={() => run(scanCover)}
        />
        {!access.isChild && (
          <CardButton outlined label={t.unidentifiedManual} onPress={() => sheets.open('name')} />
        )}
      </View>
    </>
  );
}

/** Asks for photos of the copyright page, which tells more about a book than its cover. */
function ByPages() {
  const { book, readingPages, pagesDraft, identifyJob, t } = useBookPage();
  const s = useStyles();
  const c = useColors();
  const { pageEvidence: says } = t;
  // There may be no job at all; error is then undefined and the first request for photos shows.
  const error = identifyJob?.error;
  // Reading is tested first, so during a new attempt neither an earlier draft nor an earlier error
  // shows beside the spinner.
  if (readingPages) {
    return (
      <Card style={[s.card, s.tinted]}>
        <Lead
          icon={<ActivityIndicator size="small" color={c.accentText} />}
          title={says.identifyTask}
          text={says.identifyBusySub}
        />
        <Shots />
      </Card>
    );
  }
  // A draft counts for more than an error. If it has no title, the book's own title is used.
  if (pagesDraft) {
    return (
      <Card style={[s.card, s.tinted]}>
        <Lead
          icon={<IconList size={LEAD} color={c.accentText} />}
          title={says.identifyFound(pagesDraft.title ?? book.title)}
          text={says.identifyFoundSub}
        />
        <View style={s.buttons}>
          <CardButton label={says.identifyGoConfirm} onPress={requestInbox} />
        </View>
      </Card>
    );
  }
  // With an error the card loses its tint and gains a red icon and a title. The request below
  // stays, so there is a way to go on after a failure.
  return (
    <Card style={[s.card, !error && s.tinted]}>
      {error && (
        <Lead
          icon={<IconInfo size={LEAD} color={c.danger} />}
          title={says.identifyRejected}
          // If the service gives no reason, the error is the same text as the title.
          text={error === says.identifyRejected ? null : error}
        />
      )}
      <PagesAsked retakes={!!error} />
    </Card>
  );
}

/**
 * retakes changes only the label of the button; the sheet and its purpose are the same for a first
 * try and a repeat. The two links lead past the page photos, to the cover or to the name sheet.
 */
function PagesAsked({ retakes }: { retakes: boolean }) {
  const { sheets, run, t } = useBookPage();
  const s = useStyles();
  const { onAccent } = useColors();
  const { identifyRetake, identifyEntry } = t.pageEvidence;
  return (
    <>
      <Text style={s.text}>{t.unidentifiedHintCopyright}</Text>
      <View style={s.buttons}>
        <CardButton
          label={retakes ? identifyRetake : identifyEntry}
          icon={<IconCamera size={17} color={onAccent} />}
          onPress={() => sheets.open('shots', { purpose: 'identify' })}
        />
      </View>
      <View style={s.links}>
        <Link label={t.unidentifiedCoverOnly} onPress={() => run(scanCover)} />
        <Text style={s.dot}>·</Text>
        <Link label={t.unidentifiedTypeTitle} onPress={() => sheets.open('name')} />
      </View>
    </>
  );
}

/**
 * Opens the camera for a photo of the cover. For an adult who may log readings or change the shelf,
 * the book that is found then replaces this nameless one.
 */
function scanCover({ id, book, access }: BookPage): void {
  const { isChild, canLog, perms } = access;
  // canLog wins over the inventory permission: an adult with both gets 'checkin', one with only
  // the second gets 'inventory', and one with neither gets null. A child gets null whatever the
  // other flags say.
  const mode = isChild ? null : canLog ? 'checkin' : perms.inventory ? 'inventory' : null;
  // Spreading an empty object adds no key, so a book without a number sends no isbn parameter
  // instead of an undefined one.
  const isbn = book.isbn ? { isbn: book.isbn } : {};
  // Only a scan with one of the two adult modes carries retire, the id of this book. With null the
  // route opens in 'read' mode, and neither retire nor purpose is sent.
  router.push({
    pathname: '/scan',
    params: mode
      ? { mode, shoot: 'cover', retire: id, purpose: 'identify' }
      : { mode: 'read', shoot: 'cover', ...isbn },
  });
}

interface LeadProps {
  icon: ReactElement;
  title: string;
  /**
   * text is null when there is nothing to add to the title, and its line is then left out.
   */
  text: string | null;
}

/**
 * The live regions let a screen reader on Android speak a new stage when it replaces the old one,
 * without moving the focus.
 */
const Lead = ({ icon, title, text }: LeadProps) => {
  const s = useStyles();
  return (
    <View style={s.lead}>
      <View style={s.leadIcon}>{icon}</View>
      <View style={s.leadTexts}>
        <Text accessibilityLiveRegion="polite" style={s.title}>
          {title}
        </Text>
        {!!text && (
          <Text accessibilityLiveRegion="polite" style={s.text}>
            {text}
          </Text>
        )}
      </View>
    </View>
  );
};

function Shots() {
  // No job gives an empty list, and the strip is then left out altogether, so the card's gap adds
  // no blank space for it.
  const shots = useBookPage().identifyJob?.shots ?? [];
  const s = useStyles();
  if (shots.length === 0) return null;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={s.shots}>
      {shots.map((uri) => (
        <Image key={uri} source={{ uri }} contentFit="cover" style={s.shot} />
      ))}
    </ScrollView>
  );
}

/**
 * The text is only 19 points high, so hitSlop extends the area that takes a press by 10 on each
 * side.
 */
function Link({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress}>
      <Text style={s.link}>{label}</Text>
    </Pressable>
  );
}

/**
 * leadIcon is as high as one line of the title, 21, so the icon centres on the first line even
 * when the title wraps.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 12 },
  tinted: { backgroundColor: c.tint },
  text: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  lead: { flexDirection: 'row', gap: 10 },
  leadIcon: { height: 21, justifyContent: 'center' },
  leadTexts: { flex: 1, gap: 2 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  links: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.accentText },
  dot: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  shots: { gap: 6 },
  shot: { width: 38, height: 50, borderRadius: 5, backgroundColor: c.coverPlaceholder },
}));
