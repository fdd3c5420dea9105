export * as storedPurchaseList from './purchase_list';
export * as currentAccount from './current_account';
export * as knownAccounts from './known_accounts';
export * from './language';
export * from './preferences';
export { importOldAccounts } from './old_accounts';
export { rememberedCredential } from './secrets';
