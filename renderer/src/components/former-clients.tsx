import { useTranslation } from 'react-i18next';
import type { Named } from '@/hooks/use-for-many';
import { useFormerClients } from '@/hooks/use-former-clients';
import { nameList } from '@/lib/name-list';

/** Names those of many who are no clients any more, before something goes to them. */
export function FormerClients({ among }: { among: readonly Named[] }) {
  const { t } = useTranslation();
  const former = useFormerClients();
  const gone = among.filter(({ id }) => former.has(id));
  if (gone.length === 0) return null;
  return (
    <span className="mt-2 block text-warning-ink">
      {t('common.formerClients', { count: gone.length, names: nameList(t, gone) })}
    </span>
  );
}
