/*
 * Holds the choices of the open view and derives the window, the rows and the substances from
 * them. Only what was chosen is stored, so the other fields follow their defaults: an untouched
 * end of the window moves along with `today`. A chosen substance that is no longer listed gives
 * way to the first one.
 */
import { addDays } from '@shared/days/civil-day';
import { useMemo, useState } from 'react';
import { useClientDay } from '@/hooks/use-client-day';
import { useRetained } from '@/hooks/use-retained';
import type { TimeAssumption } from '../lib/dose-sources';
import { type MedicationMode, resolveWindow } from '../lib/substance-curve';
import { type Mappings, substancesOf } from '../lib/substances';
import { useMedicationData } from './use-medication-data';

/**
 * Both ends count, so the default start is today minus 27 days.
 */
const FIRST_WINDOW_DAYS = 28;

interface View {
  readonly fromDay: string;
  readonly toDay: string;
  readonly mode: MedicationMode;
  readonly assumption: TimeAssumption;
  readonly substanceId: string;
  readonly mappings: Mappings;
}

export type MedicationWorkspaceState = ReturnType<typeof useMedicationWorkspace>;

/** Everything here is an assumption of the open view, and is stored nowhere. */
export function useMedicationWorkspace(clientId: string) {
  const { today, timezone } = useClientDay(clientId);
  const [chosen, setChosen] = useState<Partial<View>>({});
  const {
    fromDay = addDays(today, 1 - FIRST_WINDOW_DAYS),
    toDay = today,
    mode = 'planned',
    assumption = 'none',
    mappings,
  } = chosen;
  const window = useMemo(() => resolveWindow(fromDay, toDay, timezone), [fromDay, toDay, timezone]);
  // Without a valid window both days are empty, which keeps the three medication queries disabled.
  const read = useMedicationData(clientId, window?.fromDay ?? '', window?.toDay ?? '');

  // The items stay on screen while another window is read. The curve waits for `read.data`.
  const listed = useRetained(read.data);
  const substances = useMemo(
    () => substancesOf(listed?.items ?? [], mappings ?? {}),
    [listed, mappings],
  );

  return {
    fromDay,
    toDay,
    timezone,
    window,
    mode,
    assumption,
    mappings: mappings ?? {},
    read,
    listed,
    substances,
    substance: substances.find(({ id }) => id === chosen.substanceId) ?? substances[0],
    // Merges into the latest state, so two calls in a row don't undo each other.
    choose: (part: Partial<View>) => setChosen((before) => ({ ...before, ...part })),
  };
}
