export * as storedPurchaseList from './purchase_list';
export * as currentAccount from './current_account';
export * as knownAccounts from './known_accounts';
export * from './language';
export * as paidPushes from './paid_pushes';
export * from './preferences';
export { migrateOldAccounts } from './migrate_old_accounts';
export { rememberedCredential } from './secrets';
