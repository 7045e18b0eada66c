import { Pill } from '@/ui/records/Pill';
import type { BrovikOrder } from '../../records/work/orders';
import { labelOfStatus, stageOf } from '../orderFacts';
import { colorOfStatus } from './statusColors';

/** How an order of the business stands, in lists. */
export const OrderPill = ({ order }: { order: BrovikOrder }) => (
  <Pill label={labelOfStatus(stageOf(order))} color={colorOfStatus(stageOf(order))} />
);
