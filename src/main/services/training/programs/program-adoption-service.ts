import { isDeepStrictEqual } from 'node:util';
import { failureText } from '@shared/core/failure-text';
import { asRecord, textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import {
  compileAdoption,
  exerciseIdsOf,
  type ProgramAdoptionInput,
  type ProgramAdoptionRecord,
} from '@shared/programs/program-adoption';
import { findProgramTemplate } from '@shared/programs/program-catalog';
import type { ProgramInstance } from '@shared/programs/program-snapshot';
import { logger } from '../../../logger';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { captureIdentity } from '../../sdk/identity-guard';
import { UNCONFIRMED } from '../../sdk/offline/program-guards';
import { retryDelayWithServerFloor, waitUntil } from '../../sdk/retry-delay';
import { sha256 } from '../../sha256';
import { isFinalRefusal } from '../final-refusal';
import { type AdoptionScope, findScope, isInScope, resolveScope } from './adoption-scope';
import { sendAdoption, serverPrograms } from './adoption-server';
import {
  acknowledge,
  acknowledged,
  adoptionRecords,
  discard,
  storeRecord,
  storeWithRows,
} from './adoption-store';
import { announceDroppedAdoption } from './dropped-program';

const MIN_WAIT_MS = 1000;
const MAX_WAIT_MS = 120_000;

function fingerprintOf(
  { owner, contractId }: AdoptionScope,
  request: ProgramAdoptionInput,
): string {
  const members = Object.entries(request).sort(([a], [b]) => (a < b ? -1 : 1));
  const identity = { owner, contractId, ...Object.fromEntries(members) };
  return sha256(JSON.stringify(identity));
}

function afterFailure(record: ProgramAdoptionRecord, error: unknown): ProgramAdoptionRecord {
  const { code, status, retryAfterMs } = asRecord(error);
  const attempts = record.attempts + 1;
  const ownWaitMs = Math.min(MAX_WAIT_MS, 2000 * 2 ** attempts);
  return {
    ...record,
    status: isFinalRefusal(error) ? 'failed' : 'pending',
    error: failureText(error),
    error_code: textOrNull(code),
    error_status: finiteOrNull(status),
    attempts,
    retry_at: Date.now() + retryDelayWithServerFloor(ownWaitMs, finiteOrNull(retryAfterMs)),
    updated_at: new Date().toISOString(),
  };
}

/** The server doesn't keep the request of an adoption, so it is rebuilt from the program. */
const requestBehind = ({ id, snapshot, created_at }: ProgramInstance): ProgramAdoptionInput => ({
  operation_id: id,
  template_id: snapshot.source.id,
  content_version: snapshot.source.content_version,
  locale: 'de',
  start_date: snapshot.start_date,
  adopted_at: created_at,
});

const dueNow = () =>
  ({ status: 'pending', error: null, retry_at: 0, updated_at: new Date().toISOString() }) as const;

/**
 * Adopts catalogue programs offline first: the program is compiled here and its rows can be edited
 * at once, while a durable record sees to it that the server compiles the very same.
 */
export class ProgramAdoptionService {
  /** Rises at sign-out, which stops whatever is running at its next check. */
  #generation = 0;
  #draining: Promise<void> | null = null;
  #timer: NodeJS.Timeout | undefined;

  /** An unavailable contract has no records. */
  list(contractId: string | null): ProgramAdoptionRecord[] {
    const scope = findScope(contractId);
    if (!scope) return [];
    return adoptionRecords
      .having('program.user_id', scope.user)
      .filter((record) => record.owner_id === scope.owner && isInScope(record.program, scope));
  }

  async preview(
    contractId: string | null,
    request: ProgramAdoptionInput,
  ): Promise<ProgramInstance> {
    const { owner, user, company } = resolveScope(contractId);
    const template = findProgramTemplate(request.template_id, request.content_version);
    if (!template) throw new Error('Programmversion nicht verfügbar.');
    const exercises = [...mirrorReader.byIds('exercises', exerciseIdsOf(template)).values()];
    return {
      id: request.operation_id,
      user_id: user,
      company_id: company,
      client_contract_id: contractId,
      created_by: owner,
      created_at: request.adopted_at,
      snapshot: await compileAdoption(template, request, exercises, company),
    };
  }

  /** Repeating a request returns its record. `beforeWrite` may throw to call the adoption off. */
  async adopt(
    contractId: string | null,
    request: ProgramAdoptionInput,
    beforeWrite?: () => unknown,
  ): Promise<ProgramAdoptionRecord> {
    const scope = resolveScope(contractId);
    const assertCurrent = this.#watch(scope);
    const { operation_id: id } = request;
    const fingerprint = fingerprintOf(scope, request);
    const known = adoptionRecords.get(id);
    if (known?.owner_id === scope.owner) {
      if (known.fingerprint === fingerprint) return known;
      throw new Error('Diese Übernahme-ID gehört bereits zu einer anderen Anfrage.');
    }
    const program = await this.preview(contractId, request);
    assertCurrent();
    await beforeWrite?.();
    assertCurrent();

    // A double click may have stored it while this call was compiling.
    const raced = adoptionRecords.get(id);
    if (raced?.fingerprint === fingerprint) return raced;
    if (raced) throw new Error('Übernahme-ID bereits verwendet.');
    const record = {
      id,
      owner_id: scope.owner,
      program,
      request,
      fingerprint,
      attempts: 0,
      ...dueNow(),
    };
    storeWithRows(record, 'refuse');
    this.#drainInBackground();
    return record;
  }

  async retry(id: string): Promise<void> {
    // A send in flight would store its own outcome over this.
    await this.#draining;
    const record = this.#unconfirmed().find((own) => own.id === id);
    if (!record) return;
    resolveScope(record.program.client_contract_id);
    storeRecord({ ...record, ...dueNow(), error_code: null, error_status: null });
    await this.drain();
  }

  /** Gives up an adoption that the server has refused. A pending one may already have arrived. */
  async discard(id: string): Promise<void> {
    await this.#draining;
    const record = this.#unconfirmed().find((own) => own.id === id);
    if (record?.status === 'failed') discard(record);
  }

  /** Learns the adoptions made elsewhere. Their rows arrive through the ordinary pulls. */
  async refresh(contractId: string | null): Promise<ProgramAdoptionRecord[]> {
    const scope = resolveScope(contractId);
    for await (const programs of serverPrograms(scope, this.#watch(scope))) {
      for (const program of programs) {
        const local = adoptionRecords.get(program.id);
        if (local && local.status !== 'acknowledged') continue;
        const origin = { request: requestBehind(program), fingerprint: local?.fingerprint ?? '' };
        adoptionRecords.put(
          acknowledged({ ...origin, owner_id: scope.owner, attempts: 0 }, program),
        );
      }
    }
    return this.list(contractId);
  }

  /**
   * Puts back a record that a forced sign-out kept. If its contract is gone, the program gets no
   * rows, but the record still holds back the edits that were made to them.
   */
  restore(record: ProgramAdoptionRecord): void {
    if (record.owner_id !== captureIdentity().userId) return;
    const scope = findScope(record.program.client_contract_id);
    if (scope && !isInScope(record.program, scope)) return;
    if (scope && record.status !== 'acknowledged') storeWithRows(record, 'keep');
    else storeRecord(record);
    this.#schedule();
  }

  pendingCount(): number {
    return this.#unconfirmed().length;
  }

  /** Sends what is due. A call during a drain joins it. */
  drain(): Promise<void> {
    const generation = this.#generation;
    const { isSame } = captureIdentity();
    this.#draining ??= this.#sendDue(() => generation === this.#generation && isSame()).finally(
      () => {
        if (generation !== this.#generation) return;
        this.#draining = null;
        this.#schedule();
      },
    );
    return this.#draining;
  }

  clearForLogout(): void {
    this.#generation += 1;
    this.#draining = null;
    clearTimeout(this.#timer);
  }

  /** The user's own. */
  #unconfirmed(): ProgramAdoptionRecord[] {
    const { userId } = captureIdentity();
    return adoptionRecords
      .having('status', ...UNCONFIRMED)
      .filter((record) => record.owner_id === userId);
  }

  #waiting(): ProgramAdoptionRecord[] {
    const { companyId } = captureIdentity();
    return this.#unconfirmed().filter(
      ({ status, program }) => status === 'pending' && program.company_id === companyId,
    );
  }

  #watch(scope: AdoptionScope): () => void {
    const generation = this.#generation;
    const { isSame } = captureIdentity();
    return () => {
      const isCurrent =
        generation === this.#generation &&
        isSame() &&
        isDeepStrictEqual(resolveScope(scope.contractId), scope);
      if (!isCurrent) throw new Error('Anmeldung hat sich geändert.');
    };
  }

  async #sendDue(isCurrent: () => boolean): Promise<void> {
    for (const record of this.#waiting().filter(({ retry_at }) => waitUntil(retry_at) === 0)) {
      // A scope purge may remove a record at any time.
      const isWanted = () => isCurrent() && adoptionRecords.get(record.id) !== null;
      if (!isWanted()) continue;
      try {
        if (!isInScope(record.program, resolveScope(record.program.client_contract_id))) {
          throw new ContractsApiError('Zielzuordnung hat sich geändert.', 403);
        }
        const program = await sendAdoption(record);
        if (isWanted()) acknowledge(record, program);
      } catch (error) {
        if (!isWanted()) continue;
        const failed = afterFailure(record, error);
        storeRecord(failed);
        const { status, error_code: code, error: message } = failed;
        // Only the client's own panel would show it.
        if (status === 'failed')
          announceDroppedAdoption(failed, { code: code ?? 'rejected', message: message ?? '' });
      }
    }
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    const shortest = Math.min(...this.#waiting().map(({ retry_at }) => waitUntil(retry_at)));
    if (shortest === Infinity) return;
    const waitMs = Math.max(MIN_WAIT_MS, shortest);
    this.#timer = setTimeout(() => this.#drainInBackground(), waitMs).unref();
  }

  #drainInBackground(): void {
    this.drain().catch((error) => logger.warn('[Programs] Replay failed:', error));
  }
}

export const programAdoptions = new ProgramAdoptionService();
