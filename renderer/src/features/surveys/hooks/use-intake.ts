/*
 * Reads and writes survey links and intake submissions through IPC, under query keys scoped to the
 * company. The reads share `fromServer`, which holds them back until a company id is known and by
 * default treats a result as stale at once. The writes name the keys to invalidate, so that lists
 * reload after a link changes or a submission is adopted or rejected, and they leave showing a
 * failure to the caller.
 */
import type {
  CreateSurveyLinkInput,
  IntakeAdoptInput,
  IntakeStatusFilter,
  UpdateSurveyLinkInput,
} from '@shared/surveys/intake';
import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { queryKeys } from '@/lib/query/keys';
import { intakeKeys } from '@/lib/query/keys/intake-keys';
import { key } from '@/lib/query/keys/key';
import { useInfiniteQuery } from '@/lib/query/view-query';
import { trackUsage } from '@/lib/usage/reporting';

/* None of this is mirrored: offline every request fails, and the screens say so in place. */

const PAGE_SIZE = 50;
/** Colleagues' rejections and submissions to their links are not announced to this user. */
const REREAD_MS = 120_000;
const SHOWN_BY_CALLER = { silent: true };

/**
 * Spread this first: `useLinkQr` overrides its `staleTime`. Passing `enabled` as true still waits
 * for a company id.
 */
const fromServer = (companyId: string | undefined, enabled = true) => ({
  enabled: enabled && Boolean(companyId),
  staleTime: 0,
  meta: { background: true },
});

export function useSurveyLinks(surveyId?: string, { enabled = true } = {}) {
  const companyId = useCompanyId();
  return useIpcQuery(
    intakeKeys.links(companyId, surveyId),
    () => ipc.intake.listLinks(surveyId),
    fromServer(companyId, enabled),
  );
}

/**
 * Calls a hook, so it must run while a mutation hook renders, not inside a callback.
 */
const useLinkWrite = () => ({
  invalidate: [intakeKeys.linksRoot(useCompanyId())],
  meta: SHOWN_BY_CALLER,
});

export const useCreateSurveyLink = () =>
  useIpcMutation((input: CreateSurveyLinkInput) => ipc.intake.createLink(input), {
    ...useLinkWrite(),
    onSuccess: () => trackUsage('intake_link_created'),
  });

export const useUpdateSurveyLink = () =>
  useIpcMutation(
    ({ id, patch }: { id: string; patch: UpdateSurveyLinkInput }) =>
      ipc.intake.updateLink(id, patch),
    useLinkWrite(),
  );

export const useDeleteSurveyLink = () =>
  useIpcMutation((id: string) => ipc.intake.deleteLink(id), useLinkWrite());

/**
 * Link and size are both part of the key, so each size is fetched on its own. A fetched image
 * doesn't go stale with age, unlike the other reads.
 */
export function useLinkQr(linkId: string, size: number) {
  const companyId = useCompanyId();
  return useIpcQuery(
    intakeKeys.qr(companyId, linkId, size),
    () => ipc.intake.linkQr(linkId, size),
    {
      ...fromServer(companyId),
      staleTime: Number.POSITIVE_INFINITY,
      select: ({ dataUrl }) => dataUrl,
    },
  );
}

export function useIntakeSubmissions(filter: IntakeStatusFilter) {
  const companyId = useCompanyId();
  // The request carries no status for 'all', while the query key keeps the filter as chosen.
  const status = filter === 'all' ? undefined : filter;
  return useInfiniteQuery({
    ...fromServer(companyId),
    refetchInterval: REREAD_MS,
    queryKey: intakeKeys.submissions(companyId, filter),
    // Unwrapped by hand because this goes to `useInfiniteQuery`; the other reads hand their raw
    // IPC call to `useIpcQuery`.
    queryFn: async ({ pageParam }) =>
      unwrap(
        await ipc.intake.listSubmissions({
          status,
          cursor: pageParam || undefined,
          limit: PAGE_SIZE,
        }),
      ),
    initialPageParam: '',
    // Undefined tells the query that there is no next page, so a missing cursor ends the list.
    getNextPageParam: ({ cursor }) => cursor || undefined,
    // Callers get one flat list: pages of 50 and 10 items arrive as 60 rows.
    select: ({ pages }) => pages.flatMap(({ items }) => items),
  });
}

export function useIntakeSubmission(id: string) {
  const companyId = useCompanyId();
  return useIpcQuery(intakeKeys.submission(companyId, id), () => ipc.intake.getSubmission(id), {
    ...fromServer(companyId),
    refetchInterval: REREAD_MS,
  });
}

/**
 * Adopting reaches beyond the intake, so clients, profiles, invitations and the duplicate profiles
 * are invalidated too. Rejecting touches the company's intake key alone.
 */
export const useAdoptSubmission = () =>
  useIpcMutation(
    ({ id, input }: { id: string; input: IntakeAdoptInput }) => ipc.intake.adopt(id, input),
    {
      invalidate: [
        intakeKeys.company(useCompanyId()),
        key('clients'),
        key('profiles'),
        key('invitations'),
        queryKeys.duplicates.profiles(),
      ],
      meta: SHOWN_BY_CALLER,
    },
  );

export const useRejectSubmission = () =>
  useIpcMutation((id: string) => ipc.intake.reject(id), {
    invalidate: [intakeKeys.company(useCompanyId())],
    meta: SHOWN_BY_CALLER,
  });

/** 0 while unknown: a badge has nothing to show then. */
export function useIntakeUnreadCount(): number {
  const companyId = useCompanyId();
  const { data } = useIpcQuery(intakeKeys.unreadCount(companyId), () => ipc.intake.unreadCount(), {
    ...fromServer(companyId),
    refetchInterval: REREAD_MS,
  });
  return data?.count ?? 0;
}
