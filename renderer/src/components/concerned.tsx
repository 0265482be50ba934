import { useTranslation } from 'react-i18next';
import type { Named } from '@/hooks/use-for-many';
import { nameList } from '@/lib/name-list';

/** By name, whom an action on many will change; after a try, for whom it failed, and why. */
export function Concerned({ left, failure }: { left: readonly Named[]; failure: string }) {
  const { t } = useTranslation();
  if (!failure) return nameList(t, left);
  return (
    <span role="alert" className="text-danger-ink">
      {failure}
    </span>
  );
}
