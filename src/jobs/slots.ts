import { slot } from '@/lib/slot';

/** Files a book that came onto the shelf under the one set of the family's that holds it. */
export const followSet = slot(async (_bookId: string): Promise<void> => {});

/** On a child's device, tells the parents what came onto the shelf. */
export const noteChildShelfAdds = slot(async (_bookIds: string[]): Promise<void> => {});

/** A reading was logged: whatever it completes is celebrated. */
export const celebrateReading = slot(async (_childId: string | null): Promise<void> => {});
