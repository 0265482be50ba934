import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';

/** Everything on which the server's response to a metric read depends. */
export interface MetricReadContext {
  readonly actor: string;
  readonly company: string;
  /** The store's scope revision, which moves with every change of rights or consent. */
  readonly generation: string;
  readonly baseUrl: string;
}

/** Null while nobody is signed in to a company. */
export function currentMetricReadContext(): MetricReadContext | null {
  const actor = mainSdkService.getUserId();
  const company = mainSdkService.getEffectiveTenantId();
  if (!actor || !company || !mainSdkService.isAuthenticated()) return null;
  const generation = sdkStorage.getAnalyticsScopeRevision();
  return { actor, company, generation, baseUrl: mainSdkService.getApiBaseUrl() };
}

/** The same viewer with the same rights. A refreshed token changes neither. */
export const isSameContext = (a: MetricReadContext, b: MetricReadContext | null): boolean =>
  a.actor === b?.actor &&
  a.company === b.company &&
  a.generation === b.generation &&
  a.baseUrl === b.baseUrl;

/** A path that begins with `/api/`, on the context's server. */
export const serverUrl = ({ baseUrl }: MetricReadContext, path: string): string =>
  baseUrl.replace(/\/api\/v1\/?$/, '') + path;

export function throwMetricReadContextChanged(): never {
  throw new AnalyticsReadSupersededError('identity');
}

export function captureMetricReadContext(): {
  readonly context: MetricReadContext;
  assertCurrent(): void;
} {
  const context = currentMetricReadContext() ?? throwMetricReadContextChanged();
  return {
    context,
    assertCurrent() {
      const current = currentMetricReadContext();
      if (isSameContext(context, current)) return;
      // After a changed consent the same account can simply ask again.
      const isSameAccount = current?.actor === context.actor && current.company === context.company;
      throw new AnalyticsReadSupersededError(isSameAccount ? 'protection' : 'identity');
    },
  };
}
