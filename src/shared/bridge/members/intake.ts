import type {
  CompanyIntakeSettings,
  CreateSurveyLinkInput,
  IntakeAdoptInput,
  IntakeAdoptResult,
  IntakeListQuery,
  IntakeSubmission,
  IntakeSubmissionDetail,
  IntakeSubmissionPage,
  SurveyPublicLink,
  UpdateSurveyLinkInput,
} from '../../surveys/intake';
import { request } from '../member';

/** Public intake links and their submissions. */
export const intakeMembers = {
  intakeListLinks: request<[surveyId?: string], readonly SurveyPublicLink[]>('intake:links:list'),
  intakeCreateLink: request<[input: CreateSurveyLinkInput], SurveyPublicLink>(
    'intake:links:create',
  ),
  intakeUpdateLink: request<[linkId: string, changes: UpdateSurveyLinkInput], SurveyPublicLink>(
    'intake:links:update',
  ),
  intakeDeleteLink: request<[linkId: string]>('intake:links:delete'),
  intakeLinkQr: request<[linkId: string, size?: number], { readonly dataUrl: string }>(
    'intake:links:qr',
  ),
  intakeSaveLinkQr: request<[linkId: string, fileName: string, size?: number], boolean>(
    'intake:links:saveQr',
  ),
  intakeListSubmissions: request<[query?: IntakeListQuery], IntakeSubmissionPage>(
    'intake:submissions:list',
  ),
  intakeGetSubmission: request<[submissionId: string], IntakeSubmissionDetail>(
    'intake:submissions:get',
  ),
  intakeAdoptSubmission: request<
    [submissionId: string, input: IntakeAdoptInput],
    IntakeAdoptResult
  >('intake:submissions:adopt'),
  intakeRejectSubmission: request<[submissionId: string], IntakeSubmission>(
    'intake:submissions:reject',
  ),
  intakeUnreadCount: request<[], { readonly count: number }>('intake:submissions:unreadCount'),
  intakeGetSettings: request<[], CompanyIntakeSettings>('intake:settings:get'),
  intakeUpdateSettings: request<[changes: Partial<CompanyIntakeSettings>], CompanyIntakeSettings>(
    'intake:settings:update',
  ),
};
