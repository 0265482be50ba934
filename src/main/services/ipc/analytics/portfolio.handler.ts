/*
 * Serves the figures that span many clients: portfolio metrics, the last known portfolio,
 * engagement, exercises and the survey overview. Arguments are checked here and the work is done
 * by `portfolioService`. Computing the metrics reports progress to the asking page, while
 * `getKnownPortfolio` takes the same arguments and sends none. The survey overview differs from
 * the rest: it takes the trainer from the signed-in account and shows an overtaken query as an
 * error.
 */
import { SURVEY_PORTFOLIO_DAYS } from '@shared/surveys/survey-portfolio';
import { z } from 'zod';
import { portfolioService } from '../../analytics/portfolio/portfolio-service';
import { sendEvent } from '../../broadcast';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';
import { changedPremiseFailure } from './changed-premise-failure';
import { readFailure } from './read-failure';

const id = z.string().min(1);

/**
 * Strict, so an unknown option is refused.
 */
const portfolioOptions = z.strictObject({
  liveRead: z.boolean().optional(),
  skipCache: z.boolean().optional(),
  portfolioScope: z.enum(['trainer', 'manager-team']).optional(),
  clients: z.enum(['none', 'leaders']).optional(),
});

/**
 * One message for a wrong type and for a foreign company, so the answer does not tell them apart.
 */
const INVALID_SCOPE = 'Invalid survey portfolio scope';

export class PortfolioIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    computePortfolioMetrics: {
      label: 'Failed to compute portfolio metrics',
      args: z.tuple([id, id, portfolioOptions.optional()]),
      // Trainer and company go with each progress event, so the page can match it to its request.
      run: ([trainerId, companyId, options], { page }) =>
        portfolioService.computePortfolioMetrics(trainerId, companyId, options, (progress) =>
          sendEvent(page, 'onAnalyticsProgress', { trainerId, companyId, ...progress }),
        ),
      failure: readFailure('[AnalyticsIpcHandler] Error computing portfolio metrics:'),
    },
    getKnownPortfolio: {
      label: 'Failed to load the last portfolio',
      args: z.tuple([id, id, portfolioOptions.optional()]),
      // The scope belongs to what identifies a portfolio, so it is moved from the options into the
      // first argument. The `{}` default lets the options be left out.
      run: ([trainerId, companyId, { portfolioScope, ...options } = {}]) =>
        portfolioService.getKnownPortfolio({ trainerId, companyId, portfolioScope }, options),
      failure: readFailure('[AnalyticsIpcHandler] Error loading the last portfolio:'),
    },
    getEngagementOverview: {
      label: 'Failed to compute the engagement overview',
      args: z.tuple([id]),
      run: (args) => portfolioService.getEngagementOverview(...args),
      failure: readFailure('[AnalyticsIpcHandler] Error computing the engagement overview:'),
    },
    getPortfolioExercises: {
      label: 'Failed to load portfolio exercises',
      args: z.tuple([id, id]),
      run: (args) => portfolioService.getPortfolioExercises(...args),
      failure: readFailure('[AnalyticsIpcHandler] Error fetching portfolio exercises:'),
    },
    getSurveyPortfolio: {
      label: 'Failed to compute the survey overview',
      args: z.tuple([z.string(INVALID_SCOPE), z.number(INVALID_SCOPE).optional()], INVALID_SCOPE),
      // Only a missing range gets the default; null is already refused by the schema. The company
      // must be that of the signed-in account, since the page supplies it.
      run: ([companyId, days = SURVEY_PORTFOLIO_DAYS], { account }) =>
        companyId === account.companyId
          ? portfolioService.computeSurveyPortfolio({ trainerId: account.userId, companyId }, days)
          : refuse({ success: false, error: INVALID_SCOPE }),
      failure: changedPremiseFailure('[AnalyticsIpcHandler] Error computing survey portfolio:'),
    },
    clearPortfolioAnalyticsCache: {
      label: 'Failed to clear the cache',
      args: z.tuple([z.string()]),
      run: ([trainerId]) => portfolioService.clearPortfolioCache(trainerId),
      failure: unlabelled('[AnalyticsIpcHandler] Error clearing portfolio cache:'),
    },
  };
}
