import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';

/** Everything on which the server's response to a metric read depends. */
export interface MetricReadContext {
  readonly actor: string;
  readonly company: string;
  readonly token: string;
  /** The store's scope revision, which moves with every change of rights or consent. */
  readonly generation: string;
  readonly baseUrl: string;
}

/** Null while nobody is signed in to a company. */
export function currentMetricReadContext(): MetricReadContext | null {
  const actor = mainSdkService.getUserId();
  const company = mainSdkService.getEffectiveTenantId();
  const token = mainSdkService.getAuthToken();
  if (!actor || !company || !token) return null;
  const generation = sdkStorage.getAnalyticsScopeRevision();
  return { actor, company, token, generation, baseUrl: mainSdkService.getApiBaseUrl() };
}

/** Same viewer with the same rights, though perhaps with a refreshed token. */
export const isSameScope = (a: MetricReadContext, b: MetricReadContext | null): boolean =>
  a.actor === b?.actor && a.company === b.company && a.generation === b.generation;

export const isSameContext = (a: MetricReadContext, b: MetricReadContext | null): boolean =>
  isSameScope(a, b) && a.token === b?.token && a.baseUrl === b.baseUrl;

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
      // After a new token or a changed consent the same account can simply ask again.
      const isSameAccount = current?.actor === context.actor && current.company === context.company;
      throw new AnalyticsReadSupersededError(isSameAccount ? 'protection' : 'identity');
    },
  };
}
