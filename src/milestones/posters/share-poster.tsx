/*
 * Draws the poster for a finished plan, a week's goal, or both at once. `posterBooks`, `themeLine`
 * and `statsLine` derive the covers, the theme and the figures from one `Celebration`, choosing by
 * `kind` between the plan's data and this week's. `SharePoster` puts the results into the shell,
 * and one set of preferences drives both the picture and the switches below it. `CoverFan` loads
 * the books itself and lays them out in the slots for their number.
 */
import { View } from 'react-native';

import { SHARE_TONE } from '@/constants/share-colors';
import { addDays, otherYear, weekStartDate } from '@/lib/day';
import { useLoad } from '@/lib/use-load';
import { type Book, getBook } from '@/store/books';
import { planBookIds } from '@/store/plan-days';
import { strings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { ShareBookBlock } from '@/ui/share/book-block';
import { CardText } from '@/ui/share/card-text';
import { type PosterFrame, PosterShell } from '@/ui/share/poster-shell';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { COVER_ASPECT, fixedLightStyles, Font, WHITE } from '@/ui/theme';

import { type Celebration } from '../celebration';
import { PosterBody, posterText, PosterToggles } from './poster-body';

/**
 * The slots below are mirrored about the middle of this width: `CENTRE` spans 92 to 204 of 296,
 * which leaves 92 on either side.
 */
const FAN = { width: 296, height: 190, above: 30 };

/** Where covers lie in the fan; the last one drawn lies on top. */
const CENTRE = { left: 92, top: 0, width: 112, turn: 0 };
const INNER_LEFT = { left: 50, top: 12, width: 96, turn: -7 };
const INNER_RIGHT = { left: 150, top: 12, width: 96, turn: 7 };
const OUTER_LEFT = { left: 4, top: 30, width: 96, turn: -14 };
const OUTER_RIGHT = { left: 196, top: 30, width: 96, turn: 14 };
const SLOTS = [
  [],
  [CENTRE],
  [INNER_LEFT, INNER_RIGHT],
  [INNER_LEFT, INNER_RIGHT, CENTRE],
  [OUTER_LEFT, OUTER_RIGHT, INNER_LEFT, INNER_RIGHT],
  [OUTER_LEFT, OUTER_RIGHT, INNER_LEFT, INNER_RIGHT, CENTRE],
];
const MOST = SLOTS.length - 1;

interface SharePosterProps extends PosterFrame {
  payload: Celebration;
  /** "4 years old" in the poster's language. */
  childAge: string | null;
}

/** For a plan that was read, or a week's goal that was reached. */
export function SharePoster({ payload, childAge, ...frame }: SharePosterProps) {
  const { visible, uiLang } = frame;
  const { kind } = payload;
  const { prefs, toggle } = useSharePrefs(visible);
  // Cut to what `SLOTS` can hold, or the lookup in `CoverFan` would find no slots. The figures
  // still count every book: seven books give five covers and a line that says 7.
  const ids = posterBooks(payload).slice(0, MOST);
  const theme = themeLine(payload, uiLang);
  const stats = statsLine(payload, uiLang);
  const shared = { payload, childAge, prefs, uiLang };
  return (
    <PosterShell
      {...frame}
      footerTone={SHARE_TONE.brown}
      below={<PosterToggles {...shared} toggle={toggle} />}
    >
      <PosterBody {...shared} middle={FAN.above + FAN.height / 2}>
        {ids.length > 0 && <CoverFan ids={ids} covers={prefs.covers} />}
        <CardText
          style={[
            styles.title,
            kind === 'both' && styles.titleOfBoth,
            uiLang === 'en' && styles.titleEn,
          ]}
        >
          {titleOf(kind, uiLang)}
        </CardText>
        {!!stats && <CardText style={styles.stats}>{stats}</CardText>}
        {!!theme && <CardText style={styles.theme}>{theme}</CardText>}
      </PosterBody>
    </PosterShell>
  );
}

function titleOf(kind: Celebration['kind'], uiLang: string): string {
  const t = strings(uiLang).planPage;
  if (kind === 'week') return t.posterWeekDoneTitle;
  return kind === 'both' ? t.posterBothDoneTitle : t.posterDoneTitle;
}

/**
 * `Number` drops the leading zeros, so 2026-04-18 becomes 4.18. The year goes in front only if
 * `otherYear` returns one.
 */
function shortDay(day: string): string {
  const [, month, date] = day.split('-').map(Number);
  const year = otherYear(day);
  return `${year ? `${year}.` : ''}${month}.${date}`;
}

const period = (first: string, last: string) => `${shortDay(first)} – ${shortDay(last)}`;

/** The books on the poster: the plan's, or those read this week if it shows the week's figures. */
export const posterBooks = ({ kind, days, weekBookIds }: Celebration): string[] =>
  kind === 'plan' ? planBookIds(days) : weekBookIds;

/**
 * The plan's theme. It is left out beside this week's figures if the plan was for an earlier week.
 */
export function themeLine({ kind, days, themeText }: Celebration, uiLang: string): string | null {
  // Dates in the form 2026-04-24 compare correctly as text. With no days, the empty string sorts
  // before any Monday, so the theme is left out unless the kind is `plan`.
  const isThisWeeks = kind === 'plan' || (days.at(-1)?.date ?? '') >= weekStartDate();
  return themeText && isThisWeeks ? `${strings(uiLang).planPage.themeLabel} · ${themeText}` : null;
}

/**
 * The figures with the dates that they belong to: the plan's own days, or this week. A plan may be
 * finished long after its days.
 */
export function statsLine(payload: Celebration, uiLang: string): string {
  const t = strings(uiLang).planPage;
  const { kind, days, weekBookIds, planTotal, weekDone, weekUnit, weekMinutes } = payload;
  const isPlan = kind === 'plan';
  const inMinutes = weekUnit === 'minutes';
  const monday = weekStartDate();
  const books = isPlan ? planTotal : weekBookIds.length;
  // A goal in minutes already holds them in `weekDone`, and the reads are then left out. With
  // `times`, 6 done and 80 minutes give “6 reads · 80 min”.
  const minutes = inMinutes ? weekDone : weekMinutes;
  // Parts that don't apply are falsy and dropped before joining, so no separator is left over. If
  // none remain, the result is empty and `SharePoster` omits the line.
  return [
    !isPlan && period(monday, addDays(monday, 6)),
    isPlan && days.length > 0 && period(days[0].date, days.at(-1)!.date),
    books > 0 && t.posterLineBooks(books),
    !isPlan && !inMinutes && weekDone > 0 && t.posterLineReads(weekDone),
    !isPlan && minutes > 0 && t.posterLineMinutes(minutes),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** The first book lies on top. */
function CoverFan({ ids, covers }: { ids: string[]; covers: boolean }) {
  // A book that fails to load becomes null, so that it doesn't take the other covers down with it;
  // its slot is still drawn. The ids are joined into text, which compares equal between renders,
  // while `ids` itself is a new array each time.
  const books = useLoad(
    () => Promise.all(ids.map((id): Promise<Book | null> => getBook(id).catch(() => null))),
    ids.join(),
  );
  const slots = SLOTS[ids.length];
  return (
    <View style={styles.fan}>
      {books.data &&
        slots.map(({ turn, left, top, width }, at) => {
          // Later children are painted over earlier ones, so the books are taken from the back.
          // With five, slot 0 gets book 4 and the last slot, `CENTRE`, gets book 0.
          const from = ids.length - 1 - at;
          const book = books.data![from];
          return (
            <View
              key={ids[from]}
              style={[
                styles.cover,
                { left, top, width, height: width / COVER_ASPECT },
                { transform: [{ rotate: `${turn}deg` }] },
              ]}
            >
              {covers ? (
                <CoverThumb
                  uri={book?.cover_url ?? null}
                  title={book?.title ?? ''}
                  width={width}
                  radius={6}
                />
              ) : (
                <ShareBookBlock id={ids[from]} radius={6} />
              )}
            </View>
          );
        })}
    </View>
  );
}

/**
 * Where styles are listed together, the later one wins: an English title for `both` ends at size
 * 22, not 23. In `theme` the opacity must follow the spread to replace the one from
 * `posterText.soft`.
 */
const styles = fixedLightStyles(() => ({
  fan: { width: FAN.width, height: FAN.height, marginTop: FAN.above },
  cover: {
    position: 'absolute',
    borderRadius: 6,
    backgroundColor: WHITE,
    boxShadow: '0px 8px 12px rgba(0,0,0,0.34)',
  },
  title: { ...posterText.title, marginTop: 8, fontSize: 28, lineHeight: 36, letterSpacing: 0.3 },
  titleOfBoth: { fontSize: 23, lineHeight: 30 },
  titleEn: { fontSize: 22, lineHeight: 29, letterSpacing: 0 },
  stats: { ...posterText.soft, marginTop: 6, fontSize: 14, lineHeight: 21 },
  theme: {
    ...posterText.soft,
    opacity: 0.86,
    marginTop: 10,
    fontSize: 13,
    lineHeight: 20,
    fontFamily: Font.medium,
  },
}));
