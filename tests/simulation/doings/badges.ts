import { type Doings } from '../hand';

export const badges = {
  'has a wish for the app': async ({ app, home, phone }) =>
    home.diary.does('wish for the app', phone, (body) =>
      // If the phone forgets everything just now, the wish is gone as well. It doesn't count then.
      app.scopeGuard()(app.submitReport('', '', { kind: 'feedback', body, photos: [] })),
    ),
  'looks at the family’s badges': async ({ app, home, phone }) => {
    const family = phone.familyId()!;
    const { badges } = await app.scopeGuard()(app.familyBadges());
    home.diary.seesBadges(family, badges);
  },
} satisfies Doings;
