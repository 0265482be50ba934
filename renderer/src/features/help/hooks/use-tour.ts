/*
 * Runs the open tour: it keeps the step and the chosen client, opens the place that a step talks
 * about and stores the position. A move only changes the position; one effect then opens the place
 * and another writes the progress as paused. Ending writes the final status directly, before the
 * tour closes.
 */
import { clientNameOf } from '@shared/people/display-name';
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useEffect, useMemo, useState } from 'react';
import { useClients } from '@/hooks/use-clients';
import { useUsageFlow } from '@/hooks/use-usage-flow';
import { useUsageOverlay } from '@/hooks/use-usage-overlay';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { type TourPosition, type TourProgress, writeProgress } from '../lib/tour-progress';
import { isClientBound, TOUR_STEPS } from '../lib/tour-steps';

/**
 * The position of an open tour. Every step opens its place and is stored, so a restart loses
 * nothing.
 */
export function useTour(scope: string, from: TourPosition, onClose: () => void) {
  const [position, setPosition] = useState(from.step);
  const [chosenId, choose] = useState(from.clientId);
  // A trainer can't open the workspace of a colleague's client.
  const onlyMine = !isManagementRole(useAuthStore(({ role }) => role));
  const roster = useClients('', { onlyMine });
  const clients = useMemo(
    () =>
      roster.clients.map((client) => ({
        id: client.id,
        name: clientNameOf(client),
        email: client.email,
      })),
    [roster.clients],
  );
  // A stored client may have left since.
  const client = clients.find(({ id }) => id === chosenId) ?? clients[0];
  // While the roster loads, the stored id is kept, so that writing the progress doesn't erase the
  // choice. The view gets client?.id instead, which is set only for somebody in the roster.
  const clientId = client?.id ?? chosenId;
  const step = TOUR_STEPS[position] ?? TOUR_STEPS[0];
  const flow = useUsageFlow('coach_tour', true);
  useUsageOverlay('coach_tour', true);

  // Reduced to two strings, so that a rebuilt roster with the same client doesn't open the place
  // again. Steps that aren't client-bound leave the id undefined, so choosing a client there opens
  // nothing.
  const { id: shownId, name = '' } = (isClientBound(step.anchor) && client) || {};
  useEffect(() => step.visit(shownId ? { id: shownId, name } : undefined), [step, shownId, name]);
  useEffect(
    () => writeProgress(scope, { step: position, clientId, status: 'paused' }),
    [scope, position, clientId],
  );

  return {
    step,
    position,
    clients,
    clientId: client?.id,
    isLoadingClients: roster.isLoading,
    choose,
    move(status: 'next' | 'back'): void {
      trackUsage('coach_tour_step', { step: step.name, status });
      // The range depends on the view: it disables Back at 0 and calls end instead of move at
      // LAST_STEP.
      setPosition(position + (status === 'next' ? 1 : -1));
    },
    end(status: TourProgress['status']): void {
      trackUsage('coach_tour_step', { step: step.name, status });
      writeProgress(scope, { step: position, clientId, status });
      if (status === 'complete') flow().complete();
      onClose();
    },
  };
}
