import { Pill } from '@/ui/records/Pill';
import type { BrovikOrder } from '../../records/work/orders';
import { isCalledOff, labelOfStatus, progressOf } from '../orderFacts';
import { colorOfStatus } from './statusColors';

/** How an order of the business stands, in lists. */
export const OrderPill = ({ order }: { order: BrovikOrder }) =>
  isCalledOff(order) ? (
    <Pill label="Refunded" color="mutedText" />
  ) : (
    <Pill label={labelOfStatus(progressOf(order))} color={colorOfStatus(order.status)} />
  );
