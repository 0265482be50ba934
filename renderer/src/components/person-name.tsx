/*
 * Renders what the name resolver returns for the id, with no element around it.
 */
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';

export function PersonName({ userId }: { userId: string | null | undefined }) {
  return usePersonNameResolver()(userId);
}
