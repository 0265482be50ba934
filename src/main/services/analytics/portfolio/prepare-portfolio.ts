import { slices } from '@shared/core/slices';
import { SURVEY_PORTFOLIO_DAYS } from '@shared/surveys/survey-portfolio';
import { untilWindowsRest } from '../../windows-at-rest';
import type { ClientJob } from './client-parts';
import { clientsWhoTrained } from './exercise-tally';
import { type PortfolioService, portfolioService } from './portfolio-service';
import { clientsWithSurveys } from './survey-portfolio';

/** Fewer share less of their queries, but a screen that opens meanwhile soon has its turn. */
const PREPARED_AT_ONCE = 16;

async function inSteps(
  job: ClientJob,
  clientIds: readonly string[],
  compute: (some: ClientJob) => Promise<unknown>,
): Promise<void> {
  for (const some of slices(clientIds, PREPARED_AT_ONCE)) {
    await untilWindowsRest();
    job.reads.assertCurrent();
    await compute({ ...job, clientIds: some });
  }
}

/**
 * Computes the signed-in member's clients ahead, while the windows need nothing. The first dashboard
 * or report over all of them then has little left to compute.
 */
export async function preparePortfolio(service: PortfolioService = portfolioService) {
  const { parts } = service;
  const { userId, companyId } = service.viewer();
  if (!userId || !companyId) return;
  const subject = { trainerId: userId, companyId };
  await service.run(subject, async (job) => {
    await inSteps(job, await parts.missingMembers(job), (some) =>
      parts.members(some, { liveRead: true }),
    );
  });
  await service.computePortfolioMetrics(userId, companyId, { liveRead: true });
  await service.run(subject, async (job) => {
    const { clientIds, reads } = job;
    await inSteps(job, await clientsWhoTrained(reads, clientIds), (some) => parts.exercises(some));
    const days = SURVEY_PORTFOLIO_DAYS;
    const asked = await clientsWithSurveys(reads, clientIds, companyId);
    await inSteps(job, asked, (some) => parts.surveys(some, days));
  });
}
