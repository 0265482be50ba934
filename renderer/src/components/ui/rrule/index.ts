export { RRuleEditor, type RRuleEditorProps } from './rrule-editor';
export { RRuleViewer, type RRuleViewerProps } from './rrule-viewer';
export { ScheduleSection, type ScheduleSectionProps } from './schedule-section';
