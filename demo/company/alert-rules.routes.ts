/*
 * Serves a company's alert rules as fixed defaults overlaid with what the company saved.
 * `ALERT_RULES` is both the list of known kinds and the source of default thresholds, while the
 * `alert-rules` document keeps the saved rules by kind. Listing and saving both answer through
 * `alertRule`, which reads the document afresh.
 */
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { badRequest, forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { boolean, nonEmptyText, record } from '../http/request';
import { route } from '../http/routes';
import { holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';

const ALERT_RULES: Readonly<Record<string, UnknownRecord>> = {
  no_workout: { days: 7 },
  focus_missing_entry: { days: 5 },
  contract_expiring: { days: 30 },
  missed_habit_checkins: { days: 4 },
  workout_adherence: { percent: 60 },
  weight_trend: { percent: 3 },
  overdue_tasks: { days: 3 },
  unanswered_survey: { days: 5 },
};

/** When a client's trainer is alerted. */
export const routes: RouteFamily = ({ documents, reach }) => {
  const alertRule = (company: string, rule_kind: string) => {
    const kept = asRecord(documents.read('alert-rules', company)[rule_kind]);
    // Spread last, the kept members win, and `thresholds` is replaced whole: { days: 10 } saved
    // for `no_workout` stands instead of { days: 7 }.
    return { rule_kind, enabled: true, thresholds: ALERT_RULES[rule_kind], ...kept };
  };

  return [
    route('GET /api/v2/staff/alert-rules', ({ caller }) => {
      const company = reach.company(caller);
      return json({ rules: Object.keys(ALERT_RULES).map((kind) => alertRule(company, kind)) });
    }),
    route('PUT /api/v2/staff/alert-rules/:rule_kind', ({ request, params, caller }) => {
      if (!holdsOne(caller.roles, ['owner', 'manager']))
        throw forbidden('Owners and managers only');
      const company = reach.company(caller);
      const kind = nonEmptyText(params, 'rule_kind');
      // An own-key check also refuses names that objects inherit, such as `toString`.
      if (!Object.hasOwn(ALERT_RULES, kind))
        throw badRequest('Unknown rule', { field: 'rule_kind' });
      const body = request.json();
      const rule = { enabled: boolean(body, 'enabled'), thresholds: record(body, 'thresholds') };
      documents.merge('alert-rules', company, { [kind]: rule });
      return json(alertRule(company, kind));
    }),
  ];
};
