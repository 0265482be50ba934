import { useState } from 'react';
import { buildRRuleString, parseRRuleString, type RRuleState } from '@/lib/rrule/rrule-utils';

/** The rule as it is edited; null while nothing recurs. */
type Draft = RRuleState | null;

const read = (text: string): Draft => (text.trim() ? parseRRuleString(text) : null);

/**
 * Keeps what the text of a rule cannot carry, such as an end that was chosen before, while the
 * caller passes back the text that it was given. Any other text is parsed again.
 */
export function useRuleDraft(value: string, onChange: (text: string) => void) {
  const [state, setState] = useState(() => ({ rule: read(value), seen: value, reported: value }));
  let { rule } = state;
  if (value !== state.seen) {
    if (value !== state.reported) rule = read(value);
    setState({ rule, seen: value, reported: value });
  }

  return {
    rule,
    /** Changes what the editor shows, not the rule. */
    show: (next: RRuleState) => setState({ ...state, rule: next }),
    edit: (next: Draft) => {
      const text = next ? buildRRuleString(next) : '';
      setState({ rule: next, seen: value, reported: text });
      onChange(text);
    },
  };
}
