import type { PortfolioAlert } from '@shared/analytics/portfolio-metrics';
import { usePortfolioMetrics } from '@/features/analytics/hooks/use-portfolio-metrics';
import { useAuthStore } from '@/stores/auth-store';

export type AlertedClients = Pick<PortfolioAlert, 'key' | 'clients' | 'count'>;

/**
 * The clients of an alert. A page without single clients has only the first few of them; the others
 * are fetched once they are wanted.
 */
export function useAlertClients({ key, clients, count }: AlertedClients, isWanted: boolean) {
  const { userId, companyId } = useAuthStore();
  const isCut = clients.length < count;
  const enabled = isCut && isWanted;
  const portfolio = usePortfolioMetrics(userId, companyId, {}, { enabled });
  const everybody = portfolio.data?.alerts.find((alert) => alert.key === key)?.clients;
  const clientIds = [...new Set(everybody ?? clients)].filter(Boolean);
  return {
    clientIds,
    total: isCut ? count : clientIds.length,
    isLoading: enabled && !portfolio.data && !portfolio.error,
    error: portfolio.error,
    refetch: portfolio.refetch,
  };
}
