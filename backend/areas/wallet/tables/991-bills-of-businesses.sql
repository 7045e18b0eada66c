-- A deleted account may have no open case about its money, on either side.
create index cofra_receivables_business on cofra_receivables (tailor_uid);
