/*
 * Compares a new person's name and address with the company's profiles and returns the closest
 * matches. `find` walks through the profiles page by page, lets `matchOf` score each one, and then
 * ranks what was found. A scope check, captured at the start, runs before the scan, at each page
 * and at the end, so no result survives a change of account or scope.
 */
import type {
  DuplicateCheckResult,
  DuplicateMatch,
  ProfileCandidate,
  ProfileDuplicateRequest,
} from '@shared/matching/duplicates';
import { similarity } from '@shared/matching/similarity';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import type { TableRow } from '@shared/sdk/table-row';
import { sdkStorage } from '../persistence/sdk-storage';
import { type SessionIdentity, sessionIdentity } from '../sdk/session-identity';
import { scanCompanyProfiles } from '../sync/composite-reads';
import { fullName, sortedByName } from './profiles';

const EMAIL_THRESHOLD = 0.9;
const NAME_THRESHOLD = 0.7;
const MAX_MATCHES = 5;

type Match = DuplicateMatch<ProfileCandidate>;

/**
 * The address is tried first and settles the match, even if the name is closer: 0.92 by address
 * and 1 by name gives an `email` match of 0.92. Both thresholds are inclusive.
 */
function matchOf(profile: TableRow<'profiles'>, request: ProfileDuplicateRequest): Match | null {
  const name = fullName(profile);
  const email = profile.email ?? '';
  const entity = {
    uuid: profile.id,
    first_name: profile.first_name ?? null,
    last_name: profile.last_name ?? null,
    email: profile.email ?? null,
    display_name: name || null,
  };
  const byEmail = similarity(request.email, email);
  if (byEmail >= EMAIL_THRESHOLD) {
    return { entity, similarity: byEmail, matchedField: 'email', matchedValue: email };
  }
  const byName = similarity(request.name, name);
  if (byName < NAME_THRESHOLD) return null;
  return { entity, similarity: byName, matchedField: 'name', matchedValue: name };
}

/** Warns a form that is about to create a person whom the company probably knows already. */
export class ProfileDuplicateService {
  constructor(
    private readonly profiles: (
      companyId: string,
    ) => AsyncIterable<readonly TableRow<'profiles'>[]>,
    private readonly identity: () => SessionIdentity,
    private readonly scopeRevision: () => string,
  ) {}

  async find(request: ProfileDuplicateRequest): Promise<DuplicateCheckResult<ProfileCandidate>> {
    const check = this.#captureScope(request);
    // Comes before the length test, so a request from outside the session's scope fails even if it
    // is too short to search.
    check();
    // Both fields must be short to skip the scan: a name of two letters is enough without any
    // address. A skipped scan gives an empty result, not an error.
    const isTooShort = request.name.length < 2 && request.email.length < 3;
    // Keyed by the row itself, so that the matches can be fetched again once the rows are sorted
    // by name.
    const found = new Map<TableRow<'profiles'>, Match>();
    try {
      for await (const page of isTooShort ? [] : this.profiles(request.companyId ?? '')) {
        check();
        for (const profile of page) {
          const match = matchOf(profile, request);
          if (match) found.set(profile, match);
        }
      }
    } finally {
      // The reader stops at such a change too, with words of its own.
      check();
    }
    // The sort is stable, so equal scores stay in name order.
    const matches = sortedByName([...found.keys()])
      .flatMap((profile) => found.get(profile) ?? [])
      .sort((a, b) => b.similarity - a.similarity)
      .slice(0, MAX_MATCHES);
    return { hasPotentialDuplicates: matches.length > 0, matches };
  }

  /**
   * Returns a check that compares the identity and revision of that moment with those captured
   * here. Whether the request is the session's own, from a staff role, is decided once; if not,
   * every check throws.
   */
  #captureScope({ actorId, companyId }: ProfileDuplicateRequest): () => void {
    const scope = () => JSON.stringify([this.identity(), this.scopeRevision()]);
    const captured = scope();
    const session = this.identity();
    const isOwn =
      actorId === session.userId && companyId === session.companyId && hasStaffRole(session.roles);
    return () => {
      if (!isOwn || scope() !== captured) throw new Error('Profile scope changed');
    };
  }
}

export const profileDuplicateService = new ProfileDuplicateService(
  scanCompanyProfiles,
  sessionIdentity,
  () => sdkStorage.getAnalyticsScopeRevision(),
);
