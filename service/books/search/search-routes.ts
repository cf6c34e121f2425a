/*
 * Answers the two searches for books, one by typed words and one by a described wish. Both put the
 * service's own finds together with those of sources that may fail, and refuse with a 503 only if
 * the failure leaves nothing useful to show.
 */
import { type AiSearchAnswer, type FoundBook, type SearchAnswer } from '@/api/wire/books';

import { mayAttempt } from '../../core/attempts';
import { type Callers, type Member } from '../../core/callers';
import { Refusal } from '../../core/refusal';
import { type Service } from '../../core/service';
import { searchByMeaning, searchCatalogue, searchEntries } from './search';
import { searchRealBooks } from './search-real-books';
import { searchWithModel } from './search-with-model';

const HOUR_MS = 3_600_000;
const AI_SEARCHES_AN_HOUR = 60;
const AI_MS = 1200;
const FEW = 5;

export function searchRoutes({ member }: Callers, service: Service): void {
  member.get<SearchAnswer>('/books/search', async ({ who, query }) => {
    const asked = query.text('q', 200);
    // Without a scope, or with an unknown one, both parts are answered.
    const scope = query.text('scope', 20) || 'all';
    return {
      ...(scope !== 'external' && { db: await searchCatalogue(service, who, asked) }),
      ...(scope !== 'db' && { external: await searchElsewhere(who, asked) }),
    };
  });

  const searchElsewhere = async (who: Member, asked: string): Promise<FoundBook[]> => {
    const found = searchEntries(service, who, asked);
    const real = await searchRealBooks(service, who, asked);
    // Null is a failure, an empty list an honest "nothing found". Only the failure is refused, and
    // only if there are no other finds to show.
    if (!real && found.length === 0) throw new Refusal(503, 'catalogues_down');
    return [...found, ...(real ?? [])];
  };

  member.post<AiSearchAnswer>('/books/ai-search', async ({ who, body, lang }) => {
    const query = body.required('q', 200);
    const exclude = body.texts('exclude');
    // Without a number it is 5; 0 becomes 1, and 50 becomes 20.
    const limit = Math.min(20, Math.max(1, body.number('limit') ?? FEW));
    // Counted by family, so its members share the sixty searches.
    const lane = `ai-search:${who.familyId}`;
    if (!mayAttempt(service, lane, AI_SEARCHES_AN_HOUR, HOUR_MS)) {
      throw new Refusal(429, 'quota_exceeded', { lane: 'typed', seconds: HOUR_MS / 1000 });
    }
    const search = { query, exclude, limit, lang };
    // Without a model, the answer is held back for as long as a search of the whole web would take.
    if (!service.model) await new Promise((resolve) => setTimeout(resolve, AI_MS));
    // Null if the model or Open Library failed, but an empty list if either isn't set up; the
    // latter doesn't count as partial.
    const real = await searchWithModel(service, who, search);
    const known = await searchByMeaning(service, who, search);
    // An answer with nothing but the family's own books would say that there are no others.
    const isNothingNew = known.every((book) => book.on_shelf);
    // "every" also holds for an empty list, so a failure without any known book is refused too.
    if (!real && isNothingNew) throw new Refusal(503, 'ai_search_down');
    const found = new Set(real?.map(({ id }) => id));
    // Books that aren't in the catalogue have no id. They must pass first, since the set may hold
    // undefined from such books in the other list.
    const others = known.filter(({ id }) => !id || !found.has(id));
    // Confirmed books go first, so the matches by meaning only fill the places left up to the
    // limit.
    const candidates = [...(real ?? []), ...others].slice(0, limit);
    return { candidates, partial: !real };
  });
}
