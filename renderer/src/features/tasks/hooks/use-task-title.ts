import { withClient } from '@shared/text/with-client';
import { useCallback } from 'react';
import { type PersonNameResolver, usePersonNameResolver } from '@/hooks/use-person-name-resolver';

export interface TitledTask {
  readonly title: string;
  readonly clientId?: string | null;
}

/** A client who is gone has no name, but the task is still not for everybody. */
export const taskTitle = ({ title, clientId }: TitledTask, nameOf: PersonNameResolver): string =>
  clientId ? withClient(title, nameOf(clientId)) : title;

/** What a list or a tab calls a task. */
export function useTaskTitle(): (task: TitledTask) => string {
  const nameOf = usePersonNameResolver();
  return useCallback((task) => taskTitle(task, nameOf), [nameOf]);
}
