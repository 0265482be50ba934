/*
 * Fills the demo data with custom field definitions, values for the first contracts and three
 * contract templates. Rows refer to each other through ids that seed.id derives from a kind and a
 * key, so the same arguments must be used where a row is defined and where it is referenced.
 */
import { Collection } from '../company/collection';
import type { DataContext } from '../data/demo-data';

/**
 * The outer keys become applies_to. The keys "sessions" and "payment" are used again below to
 * build ids, so renaming one here alone would leave values pointing at no definition.
 */
const FIELDS = {
  client: [
    ['occupation', 'Beruf', 'text'],
    ['sitting_hours', 'Sitzstunden am Tag', 'number'],
    ['last_checkup', 'Letzter Check-up', 'date'],
    ['photo_release', 'Fotofreigabe', 'boolean'],
  ],
  client_contract: [
    ['referrer', 'Empfohlen von', 'text'],
    ['sessions', 'Termine im Monat', 'number'],
    ['notice_by', 'Kündbar bis', 'date'],
    ['nutrition', 'Mit Ernährungsberatung', 'boolean'],
    ['payment', 'Zahlungsart', 'select'],
  ],
} as const;

const PAYMENT_METHODS = ['Lastschrift', 'Rechnung', 'Karte'];

/** Contract templates, custom fields and what the first contracts have in them. */
export function fill(context: DataContext): void {
  addFields(context);
  addTemplates(context);
}

function addFields({ seed, add, people }: DataContext): void {
  const at = seed.instant(-90);
  for (const [kind, fields] of Object.entries(FIELDS)) {
    // The position restarts at 1 for each kind, so clients and contracts have separate sequences.
    for (const [index, [key, name, field_type]] of fields.entries()) {
      const definition = {
        id: seed.id('custom-field', key),
        key,
        name,
        field_type,
        applies_to: [kind],
        options: field_type === 'select' ? PAYMENT_METHODS : [],
        order_index: index + 1,
        is_required: false,
        is_visible: true,
        organization_id: people.companyId,
        created_by: people.owner.id,
      };
      add('custom_field_definitions', definition, at);
    }
  }
  for (const [index, { contractId }] of people.clients.slice(0, 20).entries()) {
    // Spreads the values evenly over the contracts: index 4 leaves remainder 1, which gives 3
    // sessions and "Rechnung".
    const values = { sessions: 2 + (index % 3), payment: PAYMENT_METHODS[index % 3] };
    for (const [key, value] of Object.entries(values)) {
      add(
        'custom_field_values',
        {
          id: seed.id('contract-value', index, key),
          field_definition_id: seed.id('custom-field', key),
          client_contract_id: contractId,
          value,
        },
        at,
      );
    }
  }
}

function addTemplates({ seed, documents, people }: DataContext): void {
  const weight = { metric_key: 'body_weight', title: 'Wunschgewicht', target_value: 75 };
  const steps = { metric_key: 'steps', title: 'Täglich in Bewegung', target_value: 9000 };
  // The name must equal the one that the template routes read from, or the templates would not
  // show up there.
  const templates = new Collection(documents, 'contract-templates');
  // Duration in days, goals and monthly sessions. A null duration gives a contract without an end
  // when the template is applied.
  for (const [name, duration_days, goal_seeds, sessions] of [
    ['Abnehmen in 12 Wochen', 84, [weight, steps], 4],
    ['Aktiv durchs Jahr', 365, [steps], 2],
    ['Laufende Betreuung', null, [], 1],
  ] as const) {
    // Stored under the company's id, the same key by which the routes look templates up.
    templates.put(people.companyId, {
      id: seed.id('contract-template', name),
      name,
      duration_days,
      goal_seeds,
      custom_field_seeds: [
        { field_definition_id: seed.id('custom-field', 'sessions'), value: sessions },
      ],
    });
  }
}
