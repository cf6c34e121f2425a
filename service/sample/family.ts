import { localTime, type Service } from '../core/service';
import { addMember, createFamily } from '../family/families';
import { childId, CHILDREN, PEOPLE, personId, SAMPLE_PHONE } from './cast';
import { fillContributions } from './contributions';
import { type Filler, filler } from './filler';
import { fillLists } from './lists';
import { fillLog } from './log';
import { fillNotes } from './notes';
import { drawPlaces, fillPlaces } from './places';
import { fillPlan } from './plan';
import { fillShelf } from './shelf';
import { type Lang, said } from './texts';
import { fillYear } from './year';

const DAY_MS = 86_400_000;

/** One file for each area. Plans come after the shelf and the readings, which they depend on. */
const AREAS: Record<string, (filler: Filler) => void> = {
  children: fillChildren,
  shelf: fillShelf,
  log: fillLog,
  year: fillYear,
  lists: fillLists,
  notes: fillNotes,
  plan: fillPlan,
  contributions: fillContributions,
};

/**
 * Adds a family that has read together for months, so that every screen has something to show. The
 * pictures are drawn first, which takes a while: a start that is cut short would otherwise leave a
 * family without them.
 */
export async function addSampleFamily(service: Service, lang: Lang = 'zh'): Promise<void> {
  const { db } = service;
  if (db.get('SELECT 1 FROM users WHERE phone = ?', SAMPLE_PHONE)) return;
  const places = await drawPlaces();
  db.transaction(() => {
    const id = addPeople(service, lang);
    for (const [area, fill] of Object.entries(AREAS)) fill(filler(service, id, area, lang));
    fillPlaces(filler(service, id, 'places', lang), places);
  });
}

function addPeople(service: Service, lang: Lang): string {
  const { db, now } = service;
  PEOPLE.forEach(({ key, phone, name }, at) =>
    db.run(
      'INSERT INTO users (id, phone, display_name, created_at) VALUES (?, ?, ?, ?)',
      personId(key),
      phone,
      said(name, lang),
      now() - (400 - at) * DAY_MS,
    ),
  );
  const { id } = createFamily(service, personId('mum'), said('豆包果果的家', lang));
  for (const { key, role, relation } of PEOPLE) {
    addMember(service, id, personId(key), role, 'active');
    db.run(
      'UPDATE members SET relation = ?, joined_at = joined_at - ? WHERE user_id = ?',
      said(relation, lang),
      400 * DAY_MS,
      personId(key),
    );
  }
  return id;
}

function fillChildren({ service, add, ago }: Filler): void {
  CHILDREN.forEach(({ key, name, gender, months }, at) => {
    const born = new Date(service.now());
    born.setMonth(born.getMonth() - months);
    const birthday = localTime(born.getTime()).slice(0, 10);
    const child = { name, gender, birthday, sort_order: at, created_at: ago(380) };
    add('children', child, { id: childId(key) });
  });
}
