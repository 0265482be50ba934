import { isRecord } from '@shared/core/guards';

export interface CycleTrackingState {
  /** Null while the company's settings are unknown. */
  readonly effective: boolean | null;
  /** Null inherits the brand's default. */
  readonly override: boolean | null;
  readonly flavorDefault: boolean;
  readonly loaded: boolean;
}

export const UNKNOWN_CYCLE_TRACKING: CycleTrackingState = {
  effective: null,
  override: null,
  flavorDefault: true,
  loaded: false,
};

export const CYCLE_TRACKING_PANEL_IDS: ReadonlySet<string> = new Set(['cycleTracking']);

const flag = (value: unknown) => (typeof value === 'boolean' ? value : null);

export function readCycleTrackingState(payload: unknown): CycleTrackingState {
  if (!isRecord(payload)) return UNKNOWN_CYCLE_TRACKING;
  const flavorDefault = flag(payload.cycle_tracking_default) ?? true;
  const override = flag(payload.cycle_tracking_enabled);
  const effective = flag(payload.cycle_tracking_effective) ?? override ?? flavorDefault;
  return { effective, override, flavorDefault, loaded: true };
}

/** Unknown shows them: the server guards the data, and a panel must not blink on every start. */
export const shouldShowCycleSurfaces = ({ effective }: CycleTrackingState): boolean =>
  effective !== false;
