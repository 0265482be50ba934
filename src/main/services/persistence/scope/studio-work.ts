import { textOrNull } from '@shared/core/guards';

/** The contract that a queued studio command (by its route) or an instance draft belongs to. */
export const contractOfStudioWork = (row: {
  readonly path?: unknown;
  readonly contract_id?: unknown;
}): string | null =>
  /\/clients\/([^/]+)\//.exec(String(row.path))?.[1] ?? textOrNull(row.contract_id);
