import { analyticsService } from './analytics-service';
import { portfolioService } from './portfolio/portfolio-service';

/** Drops every computed result and ends the computations that are running. */
export function clearAllAnalyticsCaches(): void {
  analyticsService.clearCache();
  portfolioService.clearCache();
}
