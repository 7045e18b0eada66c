/*
 * Shows how many entries each governance list holds, as a row of labelled figures.
 */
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
import { useCount } from '../useConsole';

/**
 * The useCount calls stand in a fixed array, so they run in the same order on every render, as
 * hooks must. Making one of them conditional would break that.
 */
export const GovernanceMetrics = () => (
  <Block title="Mobile Commander Dashboard Metrics">
    <Figures
      figures={[
        { label: 'Workflows', value: useCount(workflows) },
        { label: 'Cases', value: useCount(cases) },
        { label: 'Investigations', value: useCount(investigations) },
        { label: 'Exports', value: useCount(exportRequests) },
        { label: 'Notifications', value: useCount(notices) },
        { label: 'Audits', value: useCount(governanceAudits) },
      ]}
    />
  </Block>
);
