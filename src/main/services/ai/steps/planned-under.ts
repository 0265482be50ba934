import { requireInput } from '@shared/ai/ai-error';
import type { AiChangeStep } from '@shared/ai/records';
import { openContracts } from '@shared/contracts/contract-life';
import { wholeOf } from '@shared/sdk/schema/references';
import { askedColumnsOf } from '@shared/sdk/schema/tables';
import { keyed } from '../digests';
import type { StepBuilder } from './step-builder';

const asks = (table = ''): boolean =>
  askedColumnsOf(table).length > 0 || (wholeOf(table) !== undefined && asks(wholeOf(table)?.table));

/** Whoever ends a plan asks for less; one that runs on, or again, asks for more. */
const ENDS = new Map<string, (value: unknown, before: unknown) => boolean>([
  ['end_date', (day, before) => day !== null && (!before || String(day) <= String(before))],
  ['status', (status) => status !== 'active'],
  ['is_active', (isOn) => !isOn],
  ['published_at', (since) => !since],
]);

/** Whether it asks something of the client. */
const isPlanning = ({ table, operation, values, before }: AiChangeStep): boolean =>
  operation === 'special'
    ? table === 'schedule_change'
    : operation !== 'delete' &&
      asks(table) &&
      !Object.entries(values).every(([name, value]) => ENDS.get(name)?.(value, before?.[name]));

/** As on the screens, what is planned closes with the contract. A renewed one goes on. */
export async function refuseWithoutContract(builder: StepBuilder): Promise<void> {
  if (!builder.steps.some(isPlanning)) return;
  const { today } = await builder.clientDay();
  const { rows } = await builder.reads.table('client_contracts');
  const contracts = rows.filter(({ client_id }) => client_id === builder.ctx.clientId).map(keyed);
  requireInput(
    contracts.length === 0 || openContracts(contracts, today).length > 0,
    'Der Vertrag des Klienten ist beendet. Geplant wird erst wieder unter einem neuen.',
  );
}
