import { EmptyState } from '@/ui/EmptyState';

/** What the Chat tab gives to its Calls section; the route gives nothing. */
export interface CallsScreenProps {
  embedded?: boolean;
  hideHeader?: boolean;
}

export const CallsScreen = (_props: CallsScreenProps) => (
  <EmptyState icon="call-outline" title="No calls yet" note="Calling comes with a later version." />
);
