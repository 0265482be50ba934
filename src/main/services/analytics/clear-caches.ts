import { analyticsService } from './analytics-service';

/** Drops every computed result and ends the computations that are running. */
export function clearAllAnalyticsCaches(): void {
  analyticsService.clearCache();
}
