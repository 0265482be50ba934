import { useTranslation } from 'react-i18next';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { useAuthStore } from '@/stores/auth-store';

/** Names the clients whom the author of a generator looks after, and not whoever reads it. */
export function useClientsOfLabel(authorId: string | null | undefined): string {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const isOwn = useAuthStore(({ userId }) => userId === authorId);
  return isOwn
    ? t('taskGenerators.options.assigned')
    : t('taskGenerators.clientsOf', { name: nameOf(authorId) });
}
