-- The network address that a verification was asked for from: nobody may take all lines of a number.
alter table sign_in_verifications add column asker text not null default '';
