/*
 * Holds the fixed choices for reporting a problem: what is wrong, and what is asked for in return.
 * Both records are keyed by transaction type, so the type checker demands a list for each type.
 * The lists for sales and orders differ, and a choice must be looked up under its own type.
 */
import type { TransactionType } from '../records/proof/evidence';

/**
 * Within each list the values are unique, and "other" comes last.
 */
interface Choice {
  /**
   * Doesn't follow from the label: damage is "damaged_item" for a sale but "damage" for an order.
   */
  value: string;
  /**
   * The same value can read differently by list: "missing_feature" is "Missing feature" for a sale
   * and "Missing agreed feature" for an order, and "other" is worded differently among the
   * remedies.
   */
  label: string;
}

/** What can be wrong. */
export const issues: Record<TransactionType, Choice[]> = {
  market: [
    { value: 'item_not_as_described', label: 'Item not as described' },
    { value: 'wrong_garment', label: 'Wrong garment' },
    { value: 'wrong_size', label: 'Wrong size' },
    { value: 'wrong_fabric', label: 'Wrong Fabric' },
    { value: 'damaged_item', label: 'Damaged item' },
    { value: 'missing_component', label: 'Missing component' },
    { value: 'missing_feature', label: 'Missing feature' },
    { value: 'delivery_issue', label: 'Delivery problem' },
    { value: 'quantity_issue', label: 'Quantity problem' },
    { value: 'other', label: 'Other' },
  ],
  order: [
    { value: 'fit_problem', label: 'Fit problem' },
    { value: 'measurement_problem', label: 'Measurement problem' },
    { value: 'workmanship', label: 'Workmanship' },
    { value: 'wrong_design', label: 'Wrong design' },
    { value: 'missing_feature', label: 'Missing agreed feature' },
    { value: 'fabric_issue', label: 'Fabric issue' },
    { value: 'incomplete_work', label: 'Incomplete work' },
    { value: 'damage', label: 'Damage' },
    { value: 'delay', label: 'Delay' },
    { value: 'wrong_garment', label: 'Wrong garment' },
    { value: 'delivery_issue', label: 'Delivery issue' },
    { value: 'payment_issue', label: 'Payment issue' },
    { value: 'other', label: 'Other' },
  ],
};

/** What people can ask for. */
export const remedies: Record<TransactionType, Choice[]> = {
  market: [
    { value: 'return_for_refund', label: 'Return for refund' },
    { value: 'replacement', label: 'Replacement' },
    { value: 'partial_refund_keep_item', label: 'Partial refund and keep item' },
    { value: 'complete_missing_component', label: 'Complete missing component' },
    { value: 'full_refund', label: 'Full refund' },
    { value: 'other', label: 'Other governed outcome' },
  ],
  order: [
    { value: 'correction', label: 'Correction' },
    { value: 'alteration', label: 'Alteration' },
    { value: 'complete_missing_work', label: 'Complete missing work' },
    { value: 'remake', label: 'Remake' },
    { value: 'price_adjustment', label: 'Price adjustment' },
    { value: 'partial_refund', label: 'Partial refund' },
    { value: 'full_refund', label: 'Full refund' },
    { value: 'other', label: 'Other governed outcome' },
  ],
};
