import { slot } from '@/lib/slot';

/**
 * Files a book that has come onto the shelf in the catalogue's set that lists it, if the family has
 * just one such set.
 */
export const followSet = slot(async (_bookId: string): Promise<void> => {});

/** On a child's device, tells the parents what came onto the shelf. */
export const noteChildShelfAdds = slot(async (_bookIds: string[]): Promise<void> => {});

/** Called after a reading was logged: celebrates what the child has completed or earned with it. */
export const celebrateReading = slot(async (_childId: string | null): Promise<void> => {});
