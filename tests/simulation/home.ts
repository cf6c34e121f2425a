import { type SqlRow } from '@/platform/sqlite-types';

import { currentRev, type Row } from '../../service/core/rows';
import { mergeOf } from '../../service/family/snapshot';
import { type RunningService, startService } from '../../service/start';
import { ask } from '../support/ask';
import { Chance } from '../support/chance';
import { BARCODES } from './barcodes';
import { Clock } from './clock';
import { comesAlong } from './comes-along';
import { Diary } from './diary';
import { readOn } from './doings/readings';
import { Hand } from './hand';
import { type App } from './load-app';
import { mayWrite } from './may-write';
import { Memory } from './memory';
import { Names } from './names';
import { type Backup, Phone, type World } from './phone';
import { Weather } from './weather';

const MINUTE = 60_000;
/** So small that a download takes several answers. */
const PAGE_SIZE = 100;
const BEGINNING = new Date(2026, 2, 2, 8).getTime();

/** Phone numbers, by which people sign in; a child's tablet is paired instead. */
const NUMBERS: Record<string, string> = {
  Mum: '13800000001',
  Dad: '13800000002',
  Gran: '13800000003',
};
/** Who has each phone at first. */
const PHONES = { Mum: 'Mum', 'Mum’s tablet': 'Mum', Dad: 'Dad', Gran: 'Gran', Mia: 'Mia' };

const emptyService = (clock: Clock, chance: Chance): Promise<RunningService> =>
  startService({
    data: ':memory:',
    dev: true,
    now: () => clock.now,
    random: chance.bytes,
    pageSize: PAGE_SIZE,
  });

/** A family's phones and the service that they share. */
export class Home {
  /** What went wrong; empty when all is well. */
  readonly losses: string[] = [];
  /** All that happened. */
  readonly log: string[] = [];
  readonly names: Names;
  readonly memory: Memory;
  readonly diary: Diary;
  readonly weather: Weather;
  readonly phones: Phone[];
  readonly mum: Phone;
  readonly mia: Phone;
  private backups = new Map<Phone, Backup>();
  /** The ids of all pushes that the service has had. */
  private pushes = new Set<string>();
  private firstMiasId = '';
  private firstFamilyId = '';
  private world: World;

  static async begin(seed: number, followed = ''): Promise<Home> {
    const clock = new Clock(BEGINNING);
    const chance = new Chance(seed);
    const home = new Home(clock, chance, await emptyService(clock, chance), followed);
    await home.settleIn();
    return home;
  }

  private constructor(
    readonly clock: Clock,
    readonly chance: Chance,
    public running: RunningService,
    /** Part of a row's id. The log then shows what is sent and received of this row. */
    private followed: string,
  ) {
    this.names = new Names(running.service);
    this.memory = new Memory(this.names, currentRev(running.service.db));
    this.diary = new Diary(running.service, this.names);
    this.weather = new Weather(clock, chance, (phone, url, init) => this.ask(phone, url, init));
    this.world = {
      clock,
      chance,
      carry: (phone, url, init) => {
        // `memory` recognizes what was written on the phone by the rows that are yet to be sent.
        // After this request, they may count as sent.
        this.memory.watch(phone);
        return this.weather.carry(phone, url, init);
      },
      hold: () => this.weather.hold(),
      note: (line) => this.note(line),
      watch: (phone) => {
        this.memory.watch(phone);
        this.diary.watch(phone);
      },
    };
    this.phones = Object.entries(PHONES).map(([name, user]) => this.newPhone(name, user));
    this.mum = this.phones[0]!;
    this.mia = this.phones.at(-1)!;
  }

  note(line: string): void {
    this.log.push(`${new Date(this.clock.now).toISOString().slice(5, 23)} ${line}`);
  }

  /** Every phone's clock is off by a little. */
  newPhone = (name: string, user: string): Phone =>
    new Phone(name, user, this.world, this.chance.below(6 * MINUTE) - 3 * MINUTE);

  /** The app on this phone, which is started if need be. */
  open(phone: Phone): App {
    if (phone.isRunning) return phone.app;
    const app = phone.start();
    app.countUnsentSlot.fill(async () => (await app.countUnsent()) ?? Infinity);
    // Whoever signs in agrees to lose what the phone has yet to send.
    app.confirmLossSlot.fill(async () => {
      if ((await app.countUnsent()) === 0) return 'none';
      this.letGo(phone);
      return 'accepted';
    });
    // Users who were removed from the family are told, so they know that unsent changes are gone.
    app.onLocalWorkWiped(() => this.isOut(phone) && this.letGo(phone));
    return app;
  }

  /**
   * Called when the phone forgets what it has yet to send, and the user knows of it. Any other loss
   * is a fault of the app.
   */
  letGo(phone: Phone): void {
    this.note(`${phone.name} may forget what it has yet to send`);
    this.diary.letGo(phone);
    this.memory.letGo(phone);
  }

  /** Whether the phone's user was removed from its family, or still waits to be let in again. */
  private isOut(phone: Phone): boolean {
    const [family, user] = [this.names.of(phone.familyId()), phone.userId()];
    const sql = `SELECT 1 FROM members WHERE family_id = ? AND user_id = ? AND status = 'active'`;
    return Boolean(family && user) && !this.running.service.db.get(sql, family!, user!);
  }

  async signIn(phone: Phone): Promise<void> {
    const app = this.open(phone);
    const { user } = phone;
    const number = NUMBERS[user];
    if (number) {
      const { dev_code: code } = await app.sendSmsCode(number);
      await app.session.loginWithSms({ phone: number, code: code! });
    } else {
      const { family } = await this.ready(this.mum);
      const { code } = await family.createChildPairCode(this.miasId);
      await app.session.pairChildDevice(code);
    }
    // The phone was passed on during the sign-in. Its next user has to sign in anew.
    if (phone.user !== user) await app.session.logout();
  }

  /** The app on this phone, after its user has signed in if need be. */
  async ready(phone: Phone): Promise<App> {
    if (!(await this.open(phone).getToken())) await this.signIn(phone);
    return phone.app;
  }

  /** The id of Mia's profile, which changes if it is joined with that of another family's Mia. */
  get miasId(): string {
    return this.names.of(this.firstMiasId);
  }

  /** The family that Mum's has become by now. While she signs in, her phone may not know it. */
  private get mumsFamilyId(): string {
    return this.names.of(this.firstFamilyId);
  }

  /** The code by which others join Mum. */
  get invitation(): string {
    const sql = 'SELECT invite_code AS code FROM families WHERE id = ?';
    return this.running.service.db.get<{ code: string }>(sql, this.mumsFamilyId)!.code;
  }

  /** Whether the phone is with another family than Mum's. */
  isApart = (phone: Phone): boolean => this.names.of(phone.familyId()) !== this.mumsFamilyId;

  /** Whether the person who has the phone now is the one who is signed in. */
  isUsers(phone: Phone): boolean {
    const sql = 'SELECT phone FROM users WHERE id = ?';
    const user = this.running.service.db.get<{ phone: string }>(sql, phone.userId()!);
    return user?.phone === NUMBERS[phone.user];
  }

  /** Whether another family would like to be one with Mum's. */
  get isAsked(): boolean {
    return Boolean(mergeOf(this.running.service, this.mumsFamilyId));
  }

  /** Gives the phone to somebody picked at random. */
  passOn(phone: Phone): void {
    phone.user = this.chance.pick(Object.keys(NUMBERS));
    this.note(`${phone.name} is in the hands of ${phone.user}`);
  }

  /**
   * At night, a phone is backed up if it has nothing left to send. Now and then, it goes back to
   * its last backup instead.
   */
  backUpOrGoBack(phone: Phone): void {
    const backup = this.backups.get(phone);
    if (backup && this.chance.maybe(0.1)) {
      this.letGo(phone);
      phone.goBackTo(backup);
      this.memory.goBack(phone, backup);
      this.note(`${phone.name} goes back to its backup`);
    } else if (!phone.hasUnsent()) {
      const night = phone.backUp();
      this.backups.set(phone, night);
      this.memory.keep(phone, night);
    }
  }

  /** Mum agrees to everybody who wants to join. */
  async letIn({ family, session }: App): Promise<void> {
    const { members } = (await session.fetchMe()).family;
    for (const { id, membership_status: status } of members) {
      if (status === 'pending') await family.approveMember(id);
    }
  }

  watchAll(): void {
    for (const phone of this.phones) this.memory.watch(phone);
  }

  /** The service starts without its data, and nobody has a copy of them but the phones. */
  async loseService(): Promise<void> {
    this.note('The service has lost all');
    await this.running.close();
    this.running = await emptyService(this.clock, this.chance);
  }

  async end(): Promise<void> {
    for (const phone of this.phones) phone.throwAway();
    await this.clock.settle();
    await this.running.close();
  }

  /**
   * Everybody signs in and joins Mum's family, except perhaps Gran. The network works without
   * faults meanwhile.
   */
  private async settleIn(): Promise<void> {
    const { mum, mia, phones } = this;
    for (const phone of phones) if (phone !== mia) await this.signIn(phone);
    this.firstFamilyId = mum.familyId()!;
    for (const phone of phones) {
      if (phone === mia || phone.user === 'Mum') continue;
      if (phone.user === 'Gran' && this.chance.maybe(0.5)) await this.liveApart(phone);
      else await phone.app.session.joinFamilyByCode(this.invitation);
    }
    await this.letIn(mum.app);
    await mum.app.children.upsertChild({ name: 'Leo', birthday: '2018-05-05' });
    this.firstMiasId = await mum.app.children.upsertChild({ name: 'Mia', birthday: '2021-05-05' });
    await mum.app.syncFresh();
    const { consent } = await mum.app.family.listChildDevices(this.miasId);
    await mum.app.family.agreeChildDeviceConsent(this.miasId, consent!.version);
    await this.signIn(mia);
    for (const phone of phones) await phone.app.syncFresh();
    this.watchAll();
  }

  /** Gran may have a family of her own, with some books and a child named like one of Mum's. */
  private async liveApart({ app }: Phone): Promise<void> {
    await app.children.upsertChild({ name: 'Leo', birthday: null });
    for (const isbn of BARCODES.slice(0, 8)) await app.resolveScannedIsbn(isbn);
  }

  /** The service works while the world's clock stands still. */
  private async ask(phone: Phone, url: string, init: RequestInit): Promise<Response> {
    const { db } = this.running.service;
    const before = currentRev(db);
    const answer = await this.clock.during(ask(this.running, url, init));
    const said = await answer.text();
    const failure = answer.status < 400 ? '' : said;
    this.note(`  ${phone.name}: ${init.method} ${url}: ${answer.status} ${failure}`);
    this.follow('sends', init.body as string);
    this.follow('gets', said);
    if (said.includes('"reason":"merged"')) void readOn(new Hand(this, phone));
    if (answer.status >= 500) this.losses.push(`${url} failed: ${said}`);
    const sentBooks = new Set<unknown>();
    if (url.endsWith('/sync') && !failure) {
      const { changes, push_id: push } = JSON.parse(init.body as string);
      const may = (table: string, row: SqlRow) => mayWrite(this.running.service, init, table, row);
      // A push that arrives a second time brings nothing that was chosen after it was sent, even if
      // somebody has chosen the same values again since.
      if (!this.pushes.has(push)) this.memory.arrives(phone, changes, JSON.parse(said), may);
      this.pushes.add(push);
      for (const { book_id: id, deleted } of changes.family_books ?? []) {
        // Books that were taken off don't count: a volume may have been taken off before its box
        // was scanned, and comes back with the box.
        if (!deleted) sentBooks.add(this.names.of(id));
      }
    }
    // These requests write what people have chosen. With others, the service itself chooses.
    const isPeoples = /\/(sync|accept)$/.test(url);
    // Leaves out shelf rows of books that have become others: the others' rows go on for both.
    const ended = `tab = 'family_books' AND book_id IN (SELECT id FROM books WHERE merged_into <> '')`;
    const written = db.all<Row>(`SELECT * FROM rows WHERE rev > ? AND NOT (${ended})`, before);
    for (const row of written) {
      const isOwn = !isPeoples || comesAlong(db, row, sentBooks, before);
      this.memory.watchService(row, isOwn);
    }
    return answer;
  }

  /** Logs what is sent or received of the row that `followed` names. */
  private follow(way: 'sends' | 'gets', json: string): void {
    if (!this.followed || !json?.includes(this.followed)) return;
    const { changes = {}, push_revs = {} } = JSON.parse(json);
    const rows = [...Object.values(changes).flat(), push_revs].map((row) => JSON.stringify(row));
    for (const row of rows.filter((one) => one.includes(this.followed))) {
      this.note(`    ${way} ${row}`);
    }
  }
}
