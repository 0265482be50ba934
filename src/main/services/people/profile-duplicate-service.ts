import { setImmediate as nextTurn } from 'node:timers/promises';
import type {
  DuplicateCheckResult,
  DuplicateMatch,
  ProfileCandidate,
  ProfileDuplicateRequest,
} from '@shared/matching/duplicates';
import { similarity } from '@shared/matching/similarity';
import { hasStaffRole } from '@shared/people/staff-roles';
import type { TableRow } from '@shared/sdk/table-row';
import { sdkStorage } from '../persistence/sdk-storage';
import { type SessionIdentity, sessionIdentity } from '../sdk/session-identity';
import { getCompanyProfiles } from '../sync/composite-reads';
import { fullName, sortedByName } from './profiles';

const EMAIL_THRESHOLD = 0.9;
const NAME_THRESHOLD = 0.7;
const MAX_MATCHES = 5;
const CANDIDATES_PER_TURN = 200;

type Match = DuplicateMatch<ProfileCandidate>;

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
    private readonly profiles: (companyId: string) => readonly TableRow<'profiles'>[],
    private readonly identity: () => SessionIdentity,
    private readonly scopeRevision: () => string,
  ) {}

  async find(request: ProfileDuplicateRequest): Promise<DuplicateCheckResult<ProfileCandidate>> {
    const check = this.#captureScope(request);
    check();
    const isTooShort = request.name.length < 2 && request.email.length < 3;
    const candidates = isTooShort ? [] : sortedByName(this.profiles(request.companyId ?? ''));
    const found: Match[] = [];
    for (const [index, profile] of candidates.entries()) {
      if (index % CANDIDATES_PER_TURN === 0) {
        await nextTurn();
        check();
      }
      const match = matchOf(profile, request);
      if (match) found.push(match);
    }
    // The sort is stable, so equal scores stay in name order.
    const matches = found.sort((a, b) => b.similarity - a.similarity).slice(0, MAX_MATCHES);
    return { hasPotentialDuplicates: matches.length > 0, matches };
  }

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
  getCompanyProfiles,
  sessionIdentity,
  () => sdkStorage.getAnalyticsScopeRevision(),
);
