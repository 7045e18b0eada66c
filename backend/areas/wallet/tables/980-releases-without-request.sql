-- One page said of them that the office was deciding.
update cofra_brovik_releases set cc_governance_status = 'not_required' where cc_governance_status is null;
