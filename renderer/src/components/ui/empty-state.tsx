import { NoneYet } from './none-yet';
import { NoticeState, type NoticeStateProps } from './notice-state';

/** Says of a list or a record of the mirror what will appear here once there is something. */
export const EmptyState = (props: NoticeStateProps) => (
  <NoneYet className={props.className}>
    <NoticeState {...props} />
  </NoneYet>
);
