-- Null after the person has deleted their account, where the enquiry stays for others.
alter table kelbo_enquiries alter column from_user_id drop not null;
