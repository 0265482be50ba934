/** Tells the main process what is used. Nothing here waits, and nothing fails its caller. */
import { asRecord } from '@shared/core/guards';
import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';
import type {
  UsageEventName,
  UsageEventProps,
  UsageFlowName,
  UsageFlowProps,
  UsageOutcome,
} from '@shared/usage/catalogue';
import type { UsageScreen } from '@shared/usage/screens';
import type { UsageSignal } from '@shared/usage/signals';

export { countBucket } from '@shared/usage/count-bucket';

/** Goes past the typed client, which itself reports uploads. */
async function send(signal: UsageSignal): Promise<void> {
  try {
    await window.desktopApi?.productUsageSignal(signal);
  } catch {
    // A lost report must not interrupt the action that it describes.
  }
}

export const usageScreen = (screen: UsageScreen): void => void send({ kind: 'screen', screen });

/** Without `screen` the event counts for the screen that the window last reported. */
export function trackUsage<Name extends UsageEventName>(
  name: Name,
  props?: UsageEventProps<Name>,
  screen?: UsageScreen,
): void {
  void send({ kind: 'feature', name, ...(props && { props }), ...(screen && { screen }) });
}

export const usageReporter =
  <Name extends UsageEventName>(name: Name) =>
  (props?: UsageEventProps<Name>): void =>
    trackUsage(name, props);

/** One attempt at a flow. Only its first end is reported. */
export interface UsageFlowHandle {
  readonly flowId: string;
  readonly finished: boolean;
  complete(): void;
  fail(outcome: UsageOutcome): void;
  abandon(): void;
}

export type FlowStartProps<Name extends UsageFlowName> = Omit<UsageFlowProps<Name>, 'outcome'>;

export function beginUsageFlow<Name extends UsageFlowName>(
  name: Name,
  props?: FlowStartProps<Name>,
  screen?: UsageScreen,
): UsageFlowHandle {
  const flowId = crypto.randomUUID();
  void send({
    kind: 'flow_start',
    name,
    flowId,
    ...(props && { props }),
    ...(screen && { screen }),
  });

  let finished = false;
  function end(result: 'completed' | 'failed' | 'abandoned', outcome: UsageOutcome): void {
    if (finished) return;
    finished = true;
    void send({ kind: 'flow_end', name, flowId, result, props: { outcome } });
  }
  return {
    flowId,
    get finished() {
      return finished;
    },
    complete: () => end('completed', 'ok'),
    fail: (outcome) => end('failed', outcome),
    abandon: () => end('abandoned', 'cancelled'),
  };
}

const OUTCOME_BY_STATUS = new Map<unknown, UsageOutcome>([
  [400, 'validation'],
  [409, 'validation'],
  [415, 'validation'],
  [422, 'validation'],
  [401, 'permission'],
  [403, 'permission'],
  [402, 'limit'],
  [413, 'limit'],
  [429, 'limit'],
  [408, 'network'],
]);

/** The class of a failure; its text never leaves the window. */
export function usageOutcomeOf(error: unknown): UsageOutcome {
  const { name, status, message } = asRecord(error);
  if (name === 'AbortError') return 'cancelled';
  const isNetwork = !status && typeof message === 'string' && isTransportNoiseMessage(message);
  return OUTCOME_BY_STATUS.get(status) ?? (isNetwork ? 'network' : 'error');
}

export const onOff = (flag: boolean) => (flag ? 'on' : 'off');
export const yesNo = (flag: boolean) => (flag ? 'yes' : 'no');
