import { ENTRIES } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { type Entry } from '../catalogue/entry';
import { type Service } from '../core/service';

/** The catalogue's books, and those that are only known elsewhere. */
export const EVERY_ENTRY: Entry[] = [...ENTRIES, ...unlistedEntries];

/** A family's own service has real books alone. */
export const offersInvented = ({ dev }: Pick<Service, 'dev'>): boolean => dev;

/** All that is invented comes through here before it is offered by its title, its cover or what it is about. */
export const offered = <T>(service: Pick<Service, 'dev'>, invented: T[]): T[] =>
  offersInvented(service) ? invented : [];
