import { displayNameOf } from '@shared/people/display-name';
import { withClient } from '@shared/text/with-client';
import { useCallback } from 'react';
import { useLookupStore } from '@/stores/lookup-store';

export interface TitledTask {
  readonly title: string;
  readonly clientId?: string | null;
}

/** What a list or a tab calls a task. */
export function useTaskTitle(): (task: TitledTask) => string {
  const profiles = useLookupStore((state) => state.profiles);
  return useCallback(
    ({ title, clientId }) => withClient(title, displayNameOf(profiles.get(clientId ?? ''))),
    [profiles],
  );
}
