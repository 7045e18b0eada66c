-- The card service alone reads and writes these: it knows whose card is whose.
revoke all on bcg_cards, bcg_card_versions, bcg_editor_sessions, bcg_assets, bcg_card_assets
  from anon, authenticated;
