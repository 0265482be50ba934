/*
 * Renders its children for management roles and a lock notice for everybody else. The role is read
 * from the auth store through a selector, so a change of role switches the view at once.
 */
import { isManagementRole } from '@shared/sdk/staff-roles';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { NoticeState } from '@/components/ui/notice-state';
import { UIcon } from '@/components/ui/uicon';
import { useAuthStore } from '@/stores/auth-store';

/** Turns away everybody but owners and managers, before the page sends a request. */
export function LeadsOnly({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const role = useAuthStore((state) => state.role);
  // Only hooks inside the children are held back; those of the component that renders this guard
  // run regardless.
  if (isManagementRole(role)) return children;
  return (
    <LockView
      title={t('analytics.staffPerformance.accessRestricted')}
      description={t('analytics.staffPerformance.accessRestrictedDesc')}
    />
  );
}

export function LockView(texts: { title: string; description: string }) {
  return (
    <NoticeState
      {...texts}
      icon={<UIcon name="lock" size={40} />}
      className="h-full justify-center"
    />
  );
}
