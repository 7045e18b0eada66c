/*
 * Shows the tool panel that belongs to the tab chosen in the studio state.
 */
import type { ComponentType } from 'react';

import type { ToolTab } from '../../../studio/studio';
import { useStudioState } from '../../studioContext';
import { BackgroundTools } from './BackgroundTools';
import { ColourTools } from './ColourTools';
import { ElementTools } from './ElementTools';
import { LayoutTools } from './LayoutTools';
import { PreviewTools } from './PreviewTools';
import { TypographyTools } from './TypographyTools';

/**
 * Being a Record over ToolTab, this fails to compile when a tab is added without a panel.
 */
const panels: Record<ToolTab, ComponentType> = {
  layout: LayoutTools,
  elements: ElementTools,
  typography: TypographyTools,
  colour: ColourTools,
  background: BackgroundTools,
  preview: PreviewTools,
};

export function ToolPanel() {
  // The capital letter matters: JSX takes a lowercase name for a built-in element. Changing tabs
  // unmounts the old panel and its local state.
  const Panel = panels[useStudioState((state) => state.toolTab)];
  return <Panel />;
}
