import { ENTRIES } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { type Entry } from '../catalogue/entry';
import { type Service } from '../core/service';

/** All invented books: the catalogue's, and those that only a search outside the catalogue finds. */
export const EVERY_ENTRY: Entry[] = [...ENTRIES, ...unlistedEntries];

/** Whether the service offers invented books. A family's own service doesn't: it has real books alone. */
export const offersInvented = ({ dev }: Pick<Service, 'dev'>): boolean => dev;

/**
 * The invented books, lists or news that may be offered: none on a family's own service. Whatever
 * finds them by title, cover or subject has to ask here first.
 */
export const offered = <T>(service: Pick<Service, 'dev'>, invented: T[]): T[] =>
  offersInvented(service) ? invented : [];
