/*
 * Shows how far the payment account is and offers the one step that fits. The status read decides
 * between connected and not, and the connect mutation adds the stage in between. That one state
 * picks the label, the hint and the button text together.
 */
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, UIcon } from '@/components/ui';
import { StatusChip } from '@/features/admin/components/admin-kit';
import {
  useConnectAccount,
  useConnectStatus,
  useOpenPaymentDashboard,
} from '../hooks/use-payments';

export function AccountStatus() {
  const { t } = useTranslation();
  const connect = useConnectAccount();
  const dashboard = useOpenPaymentDashboard();
  return (
    <ReadView read={useConnectStatus()}>
      {({ onboarded }) => {
        // `onboarded` wins over the mutation. The middle state lives only in this mounted
        // component: after a remount, an unfinished setup shows as `missing` again, whose hint
        // therefore covers both cases.
        const state = onboarded ? 'connected' : connect.isSuccess ? 'onboarding' : 'missing';
        const action = onboarded ? dashboard : connect;
        return (
          <div className="flex items-center gap-3">
            <StatusChip
              status={onboarded ? 'active' : 'pending'}
              label={t(`payments.account.${state}.label`)}
            />
            <p className="flex-1 text-foreground-muted">{t(`payments.account.${state}.hint`)}</p>
            <Button
              variant="secondary"
              size="sm"
              loading={action.isPending}
              onClick={() => action.mutate()}
            >
              <UIcon name="external-link" size={14} />
              {t(`payments.account.${state}.action`)}
            </Button>
          </div>
        );
      }}
    </ReadView>
  );
}
