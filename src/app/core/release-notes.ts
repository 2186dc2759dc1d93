/**
 * Holds the history of versions as plain data: one list in Chinese and one in English, both made
 * of this type and both written with the newest version first. Nothing here sorts them or ties
 * them together, so their order is the order in which they are written. A new version needs an
 * entry at the top of each list, with the same v and date, or readers of the two languages are
 * told different things.
 */
export interface ReleaseNote {
  /**
   * Numbers between dots, not a decimal: 3.1.17 is newer than 3.1.8, though compared as text it
   * would come before it. Numbers may be skipped, as 3.2.6 is.
   */
  v: string;
  /** "YYYY-MM-DD", or '' for old versions */
  date: string;
  /** 🔴 marks what needs new files on the server. */
  changes: string[];
}

/** Newest first; in Chinese. */
export const ReleaseNoteList: ReleaseNote[] = [
  { v: '3.3.1', date: '2024-01-26', changes: ['工单可离线创建，联网后自动上传', '离线队列按用户分开保存', '优化弱网环境下的列表加载'] },
  { v: '3.3.0', date: '2023-12-15', changes: ['新增设备变更与报废流程 🔴', '审批流程支持转交与追加审批人 🔴', '主页新增角色看板'] },
  { v: '3.2.9', date: '2023-11-10', changes: ['任务执行支持蓝牙测量仪读数', '读数超限时可直接创建后续工单'] },
  { v: '3.2.8', date: '2023-10-13', changes: ['盘点支持超高频RFID', '附件可查看视频与PDF'] },
  { v: '3.2.7', date: '2023-09-08', changes: ['工单列表支持按位置筛选 🔴', '深色模式优化'] },
  { v: '3.2.5', date: '', changes: ['备件申请支持扫码核对', '修复签名页面旋转问题'] },
  { v: '3.2.3', date: '', changes: ['报修支持失效模式选择', '新增维修评价'] },
  { v: '3.2.1', date: '', changes: ['新增IT资产与仪器管理 🔴', '聊天支持发送文件'] },
  { v: '3.2.0', date: '', changes: ['全新主页与常用功能编辑', '全局搜索支持扫码'] },
  { v: '3.1.17', date: '', changes: ['新增模具入库与领用'] },
  { v: '3.1.16', date: '', changes: ['优化图片上传速度'] },
  { v: '3.1.15', date: '', changes: ['新增工作许可分级审批 🔴'] },
  { v: '3.1.14', date: '', changes: ['支持越南语与泰语'] },
  { v: '3.1.12', date: '', changes: ['新增月度报告'] },
  { v: '3.1.11', date: '', changes: ['支持手持终端扫码头'] },
  { v: '3.1.10', date: '', changes: ['修复个别设备无法接收推送的问题'] },
  { v: '3.1.8', date: '', changes: ['新增采购申请审批'] },
  { v: '3.1.5', date: '', changes: ['新增参数曲线图'] },
  { v: '3.1.3', date: '', changes: ['新增语音留言'] },
  { v: '3.1.1', date: '', changes: ['支持NFC标签识别设备'] },
  { v: '3.1.0', date: '', changes: ['新增库存盘点'] },
  { v: '3.0.9', date: '', changes: ['优化登录流程'] },
  { v: '3.0.8', date: '', changes: ['修复若干问题'] },
  { v: '3.0.7', date: '', changes: ['移动端首个公开版本'] },
];

/**
 * The same versions as in the Chinese list, but only back to 3.2.0; what is older, down to 3.0.7,
 * stands in Chinese alone. For these versions the changes match one to one and in the same order,
 * so that the 🔴 has to stand at the same change in both.
 */
export const englishNotes: ReleaseNote[] = [
  {
    v: '3.3.1',
    date: '2024-01-26',
    changes: [
      'Work orders can be created without a network and are sent later',
      'The offline queue is kept apart for each user',
      'Lists load faster on weak networks',
    ],
  },
  {
    v: '3.3.0',
    date: '2023-12-15',
    changes: [
      'Changes and scraps of assets with their approvals 🔴',
      'Approvals can be transferred, and approvers added 🔴',
      'A board for each role on the home tab',
    ],
  },
  {
    v: '3.2.9',
    date: '2023-11-10',
    changes: ['Readings from Bluetooth meters', 'A reading outside its limits proposes a follow-up work order'],
  },
  { v: '3.2.8', date: '2023-10-13', changes: ['Stock-taking by UHF RFID', 'Videos and PDF files open in the app'] },
  { v: '3.2.7', date: '2023-09-08', changes: ['Work orders can be filtered by location 🔴', 'Better dark mode'] },
  { v: '3.2.5', date: '', changes: ['Spare parts are checked by scan on issues', 'The signature page turns back after signing'] },
  { v: '3.2.3', date: '', changes: ['Failure modes on requests', 'Evaluation of finished work'] },
  { v: '3.2.1', date: '', changes: ['IT assets and instruments 🔴', 'Files can be sent in chats'] },
  { v: '3.2.0', date: '', changes: ['A new home tab with favourites', 'Global search by scan'] },
];
