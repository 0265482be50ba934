/*
 * Shows the form controls and small indicators in their sizes, variants and states. Controls only
 * arranges the specimens; each specimen that needs state keeps its own, so using one does not
 * render the others again. The option lists are constants outside the components, and most
 * specimens map over them. Some inputs are controlled through useState, others only get a default
 * and hold their value themselves. Nothing entered here is saved.
 */
import { type ReactNode, useState } from 'react';
import { AddRowButton } from '@/components/ui/add-row-button';
import { Badge } from '@/components/ui/badge';
import { Button, type ButtonVariant } from '@/components/ui/button';
import { Checkbox } from '@/components/ui/checkbox';
import { CountBadge } from '@/components/ui/count-badge';
import { CustomSelect } from '@/components/ui/custom-select';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { InlineSelect } from '@/components/ui/inline-select';
import { Input } from '@/components/ui/input';
import { ProgressBar } from '@/components/ui/progress-bar';
import { SearchInput } from '@/components/ui/search-input';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { Segments } from '@/components/ui/segments';
import { Select } from '@/components/ui/select';
import { Spinner } from '@/components/ui/spinner';
import { Switch } from '@/components/ui/switch';
import { TabStrip } from '@/components/ui/tabs';
import { Textarea } from '@/components/ui/textarea';
import { UIcon } from '@/components/ui/uicon';
import { countryOptions } from '@/lib/countries';
import { Specimen } from '../specimen';

/**
 * Returns a fragment, so the three blocks become direct children of whatever lays out the sheet.
 * The first spans two columns and the others one each, four in sum.
 */
export function Controls() {
  return (
    <>
      <div className="col-span-2 flex flex-col gap-7">
        <Buttons />
        <div className="grid grid-cols-2 gap-x-8 gap-y-7">
          <Badges />
          <TabsAndSegments />
          <Ticks />
          <SpinnerAndChips />
          <Searches />
          <Specimen name="AddRowButton">
            <div className="flex flex-col gap-3">
              <AddRowButton>Add set</AddRowButton>
              <AddRowButton size="md">Add exercise</AddRowButton>
            </div>
          </Specimen>
        </div>
      </div>
      <Fields />
      <Selects />
    </>
  );
}

/**
 * One column of the button table for each entry. Hover, pressed and focus are imitated through
 * data-state, since a real pointer can't hold several buttons at once; disabled and loading are
 * real props of the button. Rest sets neither.
 */
const STATES = [
  { name: 'Rest' },
  { name: 'Hover', state: 'hover' },
  { name: 'Pressed', state: 'hover active' },
  { name: 'Focus', state: 'focus' },
  { name: 'Disabled', disabled: true },
  { name: 'Busy', loading: true },
];
const VARIANTS: readonly ButtonVariant[] = ['primary', 'secondary', 'ghost', 'danger'];

/**
 * Crosses VARIANTS with STATES: four rows of six buttons, 24 in all, and a last row for the sizes.
 * Taking name and state out of the entry leaves just disabled or loading in props, so the column
 * title doesn't end up on the button as its name attribute.
 */
function Buttons() {
  // Header and variant rows share this grid so that their columns line up. The 6 has to equal the
  // length of STATES: a seventh state would wrap into the next line. The 88px column holds the
  // variant, and an empty span fills it in the header.
  const row = 'grid grid-cols-[88px_repeat(6,96px)] items-center text-2xs text-foreground-subtle';
  return (
    <Specimen name="Button">
      <div className="flex flex-col gap-3">
        <div className={row}>
          <span />
          {STATES.map(({ name }) => (
            <span key={name}>{name}</span>
          ))}
        </div>
        {VARIANTS.map((variant) => (
          <div key={variant} className={row}>
            {variant}
            {STATES.map(({ name, state, ...props }) => (
              <div key={name}>
                <Button variant={variant} data-state={state} {...props}>
                  {variant === 'danger' ? 'Delete' : 'Save'}
                </Button>
              </div>
            ))}
          </div>
        ))}
        <div className="grid grid-cols-[88px_1fr] items-center text-2xs text-foreground-subtle">
          sizes
          <div className="flex items-center gap-3">
            <Button variant="secondary" size="sm">
              <UIcon name="plus" size={14} />
              Small
            </Button>
            <Button variant="secondary">
              <UIcon name="plus" />
              Medium
            </Button>
            <Button variant="secondary" size="lg">
              <UIcon name="plus" />
              Large
            </Button>
            <Button variant="secondary" size="icon" aria-label="Edit" title="Edit">
              <UIcon name="edit" />
            </Button>
            <Button variant="ghost" size="icon" aria-label="More" title="More">
              <UIcon name="more" />
            </Button>
          </div>
        </div>
      </div>
    </Specimen>
  );
}

/**
 * The first two lines cover the variants at the default size, the third the larger size, an icon
 * inside a badge, and counts of one and three digits.
 */
function Badges() {
  return (
    <Specimen name="Badge">
      <div className="flex flex-col gap-3">
        <Line>
          <Badge>Template</Badge>
          <Badge variant="secondary">Draft</Badge>
          <Badge variant="accent">Proposed</Badge>
          <Badge variant="muted">Planned</Badge>
        </Line>
        <Line>
          <Badge variant="success">Active</Badge>
          <Badge variant="warning">Pending</Badge>
          <Badge variant="danger">Overdue</Badge>
          <Badge variant="info">Company</Badge>
        </Line>
        <Line>
          <Badge size="md">Client plan</Badge>
          <Badge size="md" variant="success">
            <UIcon name="check-circle" size={12} />
            On time
          </Badge>
          <CountBadge count={7} />
          <CountBadge count={120} />
        </Line>
      </div>
    </Specimen>
  );
}

const Line = ({ children }: { children: ReactNode }) => (
  <div className="flex items-center gap-2">{children}</div>
);

/**
 * as const keeps each id as a literal type. The tab state below takes its type from this list, so
 * a mistyped id fails to compile, and a new tab needs no second edit.
 */
const TABS = [
  { id: 'overview', label: 'Overview' },
  { id: 'planning', label: 'Planning' },
  { id: 'history', label: 'History' },
] as const;
const TIMEFRAMES = [
  { value: '7', label: '7 days' },
  { value: '28', label: '4 weeks' },
  { value: '90', label: '3 months' },
] as const;

/**
 * Both controls are controlled: the value goes down, the change handler stores the new one, and
 * the next render moves the mark. The initial values have to be an id in TABS and a value in
 * TIMEFRAMES, which the state types enforce.
 */
function TabsAndSegments() {
  const [tab, setTab] = useState<(typeof TABS)[number]['id']>('overview');
  const [timeframe, setTimeframe] = useState<(typeof TIMEFRAMES)[number]['value']>('7');
  return (
    <Specimen name="TabStrip · Segments">
      <TabStrip aria-label="Section" tabs={TABS} value={tab} onChange={setTab} />
      <Segments
        aria-label="Timeframe"
        options={TIMEFRAMES}
        value={timeframe}
        onChange={setTimeframe}
        className="mt-3"
      />
    </Specimen>
  );
}

/**
 * Of the switches, only the second is tied to state here. The first gets a default and keeps its
 * own position, and the two disabled ones have a fixed value and so need no handler. The
 * checkboxes are left uncontrolled, one of them with a visible label instead of an aria-label.
 */
function Ticks() {
  const [on, setOn] = useState(true);
  return (
    <Specimen name="Switch · Checkbox">
      <div className="flex gap-3">
        <Switch aria-label="Off" defaultChecked={false} />
        <Switch aria-label="On" checked={on} onCheckedChange={setOn} />
        <Switch aria-label="Off, disabled" checked={false} disabled />
        <Switch aria-label="On, disabled" checked disabled />
      </div>
      <div className="mt-3 flex gap-3">
        <Checkbox aria-label="Off" />
        <Checkbox aria-label="On" defaultChecked />
        <Checkbox aria-label="Some" indeterminate />
        <Checkbox aria-label="Disabled" disabled />
        <Checkbox label="40 clients" />
      </div>
    </Specimen>
  );
}

/**
 * The first entry has no icon on purpose to show a plain chip next to two with icons. The ids
 * double as React keys and must stay distinct.
 */
const AREAS = [
  { id: 'all', label: 'All' },
  { id: 'training', label: 'Training', icon: 'dumbbell' },
  { id: 'activity', label: 'Activity', icon: 'run' },
] as const;

/**
 * A single id in state means that exactly one chip is pressed: choosing another releases the
 * first, and clicking the pressed chip changes nothing. The rest spread passes an icon only for
 * the areas that have one.
 */
function SpinnerAndChips() {
  const [area, setArea] = useState<string>('all');
  return (
    <Specimen name="Spinner · FilterChip · ProgressBar">
      <div className="flex items-center gap-4">
        <Spinner size="sm" />
        <Spinner />
        <Spinner size="lg" />
        <ProgressBar aria-label="Sync" percent={64} className="ml-4 w-40" />
      </div>
      <FilterChips className="mt-3">
        {AREAS.map(({ id, label, ...rest }) => (
          <FilterChip key={id} pressed={id === area} onClick={() => setArea(id)} {...rest}>
            {label}
          </FilterChip>
        ))}
      </FilterChips>
    </Specimen>
  );
}

/**
 * Two separate states, so that the empty and the filled look stay side by side and typing in one
 * field leaves the other alone.
 */
function Searches() {
  const [text, setText] = useState('');
  const [filled, setFilled] = useState('bulgarian');
  return (
    <Specimen name="SearchInput">
      <div className="flex flex-col gap-3">
        <SearchInput value={text} onChange={setText} />
        <SearchInput value={filled} onChange={setFilled} />
      </div>
    </Specimen>
  );
}

/**
 * The inputs get only a default and can be edited without a render here. The e-mail error is a
 * fixed text, not the result of a check, so correcting the address doesn't change the prop. The
 * note is controlled, which keeps its current text available to the textarea on each render.
 */
function Fields() {
  const [note, setNote] = useState(
    'Knee felt tight after Monday. Skip squats today, use the leg press instead.',
  );
  return (
    <div className="flex flex-col gap-7">
      <Specimen name="Input">
        <div className="flex flex-col gap-4">
          <Input label="Name" placeholder="Upper body A" />
          <Input
            label="Start weight"
            type="number"
            step="0.1"
            defaultValue="68.2"
            unit="kg"
            hint="Last reading on Sep 10"
          />
          <Input label="E-mail" defaultValue="hanna.pohl@" error="Enter a full e-mail address." />
          <Input label="Contract number" defaultValue="QV-2026-0147" disabled />
        </div>
      </Specimen>
      <Specimen name="Textarea">
        <Textarea
          label="Note"
          value={note}
          onChange={(event) => setNote(event.target.value)}
          maxLength={500}
          hint="Only staff can read this."
        />
      </Specimen>
    </div>
  );
}

/**
 * The name is both value and label, so a default has to repeat it letter for letter, and two
 * trainers may not share one.
 */
const TRAINERS = ['Ida Sommer', 'Lena Vogt', 'Marc Adler', 'Nora Beck'].map((name) => ({
  value: name,
  label: name,
}));
/**
 * Built once when the module loads, with English names. The country code is the value, which is
 * why the select below starts with a code and not with a name.
 */
const COUNTRIES = countryOptions('en').map(({ code, name }) => ({ value: code, label: name }));
/**
 * Each group has to match a key in TRIGGER_GROUPS. Both groups contain one disabled option with a
 * hint, so that look can be compared with the selectable ones under either heading.
 */
const TRIGGERS = [
  { value: 'idle', label: 'No workout for days', group: 'training' },
  {
    value: 'new',
    label: 'New client, no workout',
    group: 'training',
    hint: 'not yet',
    disabled: true,
  },
  { value: 'record', label: 'New personal record', group: 'training' },
  { value: 'ends', label: 'Days until contract ends', group: 'contract' },
  {
    value: 'paid',
    label: 'Days since last payment',
    group: 'contract',
    hint: 'not yet',
    disabled: true,
  },
];
const TRIGGER_GROUPS = [
  { key: 'training', label: 'Training' },
  { key: 'contract', label: 'Contract' },
];
/**
 * Makes options whose value is the visible text: 'weeks' becomes value 'weeks' with label 'weeks'.
 * A default or a state therefore has to use the exact label, including capitals.
 */
const labelled = (labels: readonly string[]) => labels.map((label) => ({ value: label, label }));

/**
 * Only the trigger and the unit are held in state; the other selects start from a default or are
 * disabled. The last specimen puts three compact kinds in one row, where differences in height and
 * padding show.
 */
function Selects() {
  const [trigger, setTrigger] = useState('');
  const [unit, setUnit] = useState('weeks');
  return (
    <div className="flex flex-col gap-7">
      <Specimen name="Select">
        <div className="flex flex-col gap-4">
          <Select label="Trainer" options={TRAINERS} defaultValue="Lena Vogt" />
          <Select label="Substitute" options={TRAINERS} placeholder="Choose a trainer" disabled />
          <Select label="Country" options={COUNTRIES} defaultValue="DE" />
        </div>
      </Specimen>
      <Specimen name="SearchableSelect">
        <SearchableSelect
          label="Trigger"
          placeholder="Choose a trigger"
          options={TRIGGERS}
          groups={TRIGGER_GROUPS}
          value={trigger}
          onChange={setTrigger}
        />
      </Specimen>
      <Specimen name="Select compact · CustomSelect · InlineSelect">
        <div className="flex items-center gap-2">
          <Select
            aria-label="Meal"
            density="compact"
            className="w-28"
            options={labelled(['Breakfast', 'Lunch', 'Dinner'])}
            defaultValue="Breakfast"
          />
          <CustomSelect
            aria-label="Unit"
            className="w-23"
            options={labelled(['days', 'weeks', 'months'])}
            value={unit}
            onChange={setUnit}
          />
          <InlineSelect
            aria-label="Kind of set"
            className="w-23"
            options={labelled(['Warm-up', 'Working', 'Drop set'])}
            defaultValue="Warm-up"
          />
        </div>
      </Specimen>
    </div>
  );
}
