export * as BuyListDao from './purchase_list';
export * as LoginUidDao from './current_account';
export * as LoginUserDao from './known_accounts';
export * from './language';
export * from './preferences';
export { importOldAccounts } from './old_accounts';
export { rememberedCredential } from './secrets';
