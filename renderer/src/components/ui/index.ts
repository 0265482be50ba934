export { Accordion, AccordionItem } from './accordion';
export { AddRowButton } from './add-row-button';
export { AnchoredPopover } from './anchored-popover';
export { Avatar } from './avatar';
export { Badge } from './badge';
export { BandBar } from './band-bar';
export { Button } from './button';
export { ConfirmDialog } from './confirm-dialog';
export { DayGauge } from './day-gauge';
export {
  type DayEventInfo,
  DayPicker,
  type DayPickerRRuleEvent,
  type EventCompletionStatus,
  type EventType,
} from './day-picker';
export { DeltaChip, DeltaFromComparison, DeltaIndicator } from './delta';
export { Dialog } from './dialog';
export { EmptyState } from './empty-state';
export { ErrorState } from './error-state';
export { InlineDateField } from './inline-date-field';
export { InlineSelect } from './inline-select';
export { Input, type InputProps } from './input';
export { NoneYet } from './none-yet';
export { NoticeState } from './notice-state';
export { PageHeader } from './page-header';
export { PanelHeader } from './panel-header';
export { adherenceTone, PercentGauge } from './percent-gauge';
export { SearchInput } from './search-input';
export { Select, type SelectInputEvent, type SelectOption, type SelectProps } from './select';
export { Sparkline } from './sparkline';
export { Spinner } from './spinner';
export { EM_DASH, type StatColumn, StatTable } from './stat-table';
export { Switch } from './switch';
export { Textarea } from './textarea';
export { UIcon } from './uicon';
