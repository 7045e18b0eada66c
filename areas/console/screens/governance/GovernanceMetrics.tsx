import {
  cases,
  exportRequests,
  governanceAudits,
  investigations,
  notices,
  workflows,
} from '../../governance/governanceLists';
import { Block } from '../pieces/Block';
import { Figures } from '../pieces/Figures';
import { useRows } from '../useConsole';

export const GovernanceMetrics = () => (
  <Block title="Mobile Commander Dashboard Metrics">
    <Figures
      figures={[
        { label: 'Workflows', value: useRows(workflows).length },
        { label: 'Cases', value: useRows(cases).length },
        { label: 'Investigations', value: useRows(investigations).length },
        { label: 'Exports', value: useRows(exportRequests).length },
        { label: 'Notifications', value: useRows(notices).length },
        { label: 'Audits', value: useRows(governanceAudits).length },
      ]}
    />
  </Block>
);
