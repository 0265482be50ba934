/*
 * Turns a typed query into a short, ranked list of supplement names. Each name gets the rank of
 * the first test it passes, names without a hit drop out, and the limit applies only after
 * sorting, so a weak hit never displaces a stronger one.
 */
import {
  SUPPLEMENT_NAME_SUGGESTIONS,
  SUPPLEMENT_SEARCH_ALIASES,
} from '@shared/supplements/supplement-catalogue';
import { containsText } from '@shared/text/contains-text';

export const SUPPLEMENT_SUGGESTION_LIMIT = 8;

/** Names that start with the query, that contain it, then the same for their German terms. */
export function filterSupplementNames(
  query: string,
  limit = SUPPLEMENT_SUGGESTION_LIMIT,
): string[] {
  // An empty query is a prefix of each name, so it yields the first names of the catalogue up to
  // the limit.
  const wanted = query.trim().toLowerCase();
  return SUPPLEMENT_NAME_SUGGESTIONS.flatMap((name) => {
    const own = name.toLowerCase();
    const terms = (SUPPLEMENT_SEARCH_ALIASES[name] ?? []).map((term) => term.toLowerCase());
    // The position of the first true is the rank: 0 for a name that starts with the query, 3 for
    // one with the query only inside a term, -1 for no hit. Equal ranks keep the catalogue's
    // order, as the sort is stable.
    const rank = [
      own.startsWith(wanted),
      containsText(wanted, name),
      terms.some((term) => term.startsWith(wanted)),
      containsText(wanted, ...terms),
    ].indexOf(true);
    // A name typed in full has nothing left to complete, so "Iron" doesn't suggest itself.
    return rank < 0 || own === wanted ? [] : { name, rank };
  })
    .sort((a, b) => a.rank - b.rank)
    .slice(0, limit)
    .map(({ name }) => name);
}
