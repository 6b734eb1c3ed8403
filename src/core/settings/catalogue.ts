/*
 * Describes the stored settings as functions that return a descriptor: name, scope, default and,
 * for those with a schema, a parser. Four helpers fix the scope, and the catalogue's functions add
 * the name, often built from an argument such as the entity type. The schemas decide how forgiving
 * a read is: some reject the whole value, `listOf` and `recordOf` drop bad entries, and fields
 * with a fallback are replaced. The catalogue may use constants that stand further down because
 * its functions run later, but the schemas are built while the module loads, so each must follow
 * the ones it uses.
 */
import * as v from 'valibot'
import { documentKinds } from '../../model/documentKinds.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { recordKinds } from '../../model/kinds.ts'
import type { SettingDescriptor, SettingScope } from './descriptor.ts'

/** Every setting that the program reads or writes: its name on the server, its default and its schema. */
export const SettingsCatalogue = {
  // Of the user, in all tenants: lists and tables
  listPreviewSize: () => user('list.previewSize', { width: 320 }, width),
  // Null is the default and means that no width has been chosen. `v.nullable` lets a stored null
  // through as well.
  leftAreaSize: () => user('list.leftAreaSize', null, v.nullable(width)),
  // The default comes from the caller. Callers with different defaults share one stored value, but
  // see different layouts until something is stored.
  tableLayout: ({ defaultValue }: { defaultValue: ListLayouts }) =>
    user<ListLayouts>('list.layout', defaultValue, tableLayout),
  // The entity type is part of the name, so each list keeps its own value: `customer` is stored
  // under `hideClosedEntities.customer`.
  hideClosedEntities: ({ entityType }: OfEntity) => user(`hideClosedEntities.${entityType}`, true, v.boolean()),
  /** A missing entry counts as collapsed. */
  tableCollapsedAreas: () => user('tableCollapsedAreas', { left: {} }, v.object({ left: flags })),
  // `STANDARD` adds no suffix, so its name ends in `Borders`, while `ERP` gives
  // `Web.App.Tables.Layout.Borders.ERP`. The three kinds are therefore stored separately but start
  // from the same default.
  tablesLayoutBorders: (kind: 'STANDARD' | 'ERP' | 'INCOMING_INVOICE' = 'STANDARD') =>
    user(
      `Web.App.Tables.Layout.Borders${kind === 'STANDARD' ? '' : `.${kind}`}`,
      DEFAULT_TABLE_LAYOUT_BORDERS,
      borders,
    ),
  tablesLayoutBordersStatistics: () =>
    user('Web.App.Tables.Layout.Borders.Statistics', DEFAULT_TABLE_LAYOUT_BORDERS, borders),
  filterPickerEntities: ({ entityType }: OfEntity) => user(`filterPickerEntities.${entityType}`, [], pickerFilters),
  sortPickerEntities: ({ entityType, defaultValue }: OfEntity & { defaultValue: string }) =>
    user(`sortPickerEntities.${entityType}`, defaultValue, v.string()),
  // There is no schema, so the type argument is not checked at run time, and readers must cope
  // with a missing `fullscreen`.
  mask: ({ entityType }: OfEntity) => user<{ fullscreen?: boolean }>(`mask.${entityType}`, {}),

  // ERP documents
  erpArticleSize: () => user('list.erpArticleSize', { height: 420 }, height),
  erpShowArticle: () => user('list.erpShowArticle', false, v.boolean()),
  positionMaskAreaSize: () => user('erp.positionMaskAreaSize', { width: 364 }, width),
  // The schema accepts null although the default is an object, so readers must handle both.
  // `useSetting` puts the default in place of undefined, not of null.
  erpPositionsConfig: (entity: EntityType) =>
    user(`erp.positions.config.${entity}`, DEFAULT_ERP_POSITIONS_CONFIG, v.nullable(positionsConfig)),
  incomingInvoicePositionsColumn: () =>
    user('incoming-invoice.positions.column', { visibility: [], order: [], width: {} }, v.nullable(positionsConfig)),
  erpRowSize: () => user<'SINGLE' | 'AUTO'>('erp.positions.row.size', 'AUTO'),
  showListPreview: ({ entityType }: OfEntity) => user(`showListPreviewSchema.${entityType}`, true, v.boolean()),
  // The value is shared within two groups instead of being kept per entity. An entity in
  // `SUPPLIER_ERP_ENTITIES` uses `lastBomVariant.suppliers`, and any other entity uses
  // `lastBomVariant.customers`.
  lastBomVariant: (entity: EntityType) =>
    user(
      `lastBomVariant.${SUPPLIER_ERP_ENTITIES.includes(entity) ? 'suppliers' : 'customers'}`,
      null,
      v.nullable(bomVariant),
    ),
  lastReport: (entity: EntityType) => user(`lastReport.${entity}`, null, v.nullable(v.number())),
  simpleReportSignatureConf: () =>
    user(
      'simpleReportSignatureConf',
      { nameSource: SimpleReportSignatureNameSource.additionalContact1 },
      v.object({ nameSource: v.enum(SimpleReportSignatureNameSource) }),
    ),
  inboundInvoiceShowOnlyOpenObjects: () => user('inboundInvoice.ShowOnlyOpenObjects', true, v.boolean()),
  inboundInvoiceCloseConnectedObjects: () => user('inboundInvoice.CloseConnectedObjects', true, v.boolean()),

  // File pages
  filePreviewSize: ({ fileType }: OfFile) => user(`file.${fileType}.previewSize`, { width: 320 }, width),
  collapsedWidgets: ({ fileType }: OfFile) => user(`file.${fileType}.collapsedWidgets`, {}, flags),
  // The widget group's id is part of the name, so each group is its own setting. The caller
  // supplies the default, because groups can start open or collapsed.
  collapsedWidgetGroup: ({ fileType, id, defaultValue }: OfFile & { id: string; defaultValue: boolean }) =>
    user(`file.${fileType}.collapsedWidgetGroup.${id}`, defaultValue, v.boolean()),
  fileSettings: (fileType: string) => user(`file.settings.${fileType}`, fileDisplayItems, fileSettings),
  // The trailing dot is part of the name on the server.
  fileHideLeftContacts: () => user('file.hideLeftContacts.', false, v.boolean()),
  fileViewMode: () => user('files.viewmode', { sm: 'tiles', md: 'tiles', lg: 'tiles', xl: 'tiles' }, fileViewMode),
  fileWidgetLayouts: () => user('files.widgetLayouts', DEFAULT_FILE_WIDGET_LAYOUTS, arrangements),
  yellowNotePosition: () =>
    user('file.yellowNote.position', null, v.nullable(v.object({ x: v.number(), y: v.number() }))),
  callModalAddCallMemo: () => user('callModal.AddCallMemo', false, v.boolean()),

  // Calendar
  calendarWorkDayStart: () => user('WorkingDaySetting_CalendarWorkDayStart', null, textOrNull),
  calendarWorkDayEnd: () => user('WorkingDaySetting_CalendarWorkDayEnd', null, textOrNull),
  calendarAppointmentCardShowBusinesspartner: () =>
    user('calendar.appointment.card.showBusinessPartner', true, v.boolean()),
  calendarAppointmentCardShowProject: () => user('calendar.appointment.card.showProject', true, v.boolean()),
  calendarAppointmentShowTooltip: () => user('calendar.appointment.tooltip.show', true, v.boolean()),
  calendarAppointmentTooltipShowBusinesspartner: () =>
    user('calendar.appointment.tooltip.showBusinesspartner', true, v.boolean()),
  calendarAppointmentTooltipShowProject: () => user('calendar.appointment.tooltip.showProject', true, v.boolean()),
  calendarAppointmentTooltipShowNote: () => user('calendar.appointment.tooltip.showNote', true, v.boolean()),
  calendarAppointmentCardColorBy: () =>
    user('calendar.appointment.card.colorBy', 'AppointmentStatus', v.picklist(['AppointmentStatus', 'User'])),
  calendarUserAppearance: ({ breakpoint }: { breakpoint: string }) =>
    user(`calendar.userDisplayStyle.${breakpoint}`, 'Avatar', v.picklist(['Avatar', 'Initials'])),

  // Time tracking, vacations, statistics
  timeTrackHistory: () => user('timeTrackHistory', [], timeTrackingTemplatesSchema),
  // Builds one entry per name in `templateLists`, so the default begins with `{ last: { show:
  // true, count: 8 }, task: { show: true, count: 8 } }`.
  timeTrackSettings: () =>
    user(
      'timeTrackSettings',
      Object.fromEntries(templateLists.map((list) => [list, { show: true, count: 8 }])),
      timeTrackingTemplateDisplaySchema,
    ),
  showTimeTrackingSuggestions: () => user('showTimeTrackingSuggestions', false, v.boolean()),
  projectTimeTrackingDisplayTemplates: () =>
    user('timeTracking.projectTimeTrackingDisplayTemplates', false, v.boolean()),
  timeTrackingTab: () =>
    user('timeTracking.timeTrackingTab', 'workingTime', v.picklist(['workingTime', 'projectTime'])),
  projectTimeDisplayMode: () => user('timeTracking.projectTimeDisplayMode', 'list', v.picklist(['timeline', 'list'])),
  createTimeTrackingForOthers: () => user('createTimeTrackingForOthers', false, v.boolean()),
  vacationTimeRange: () => user('vacationTimeRange', 'month', v.picklist(['month', 'year'])),
  /** Vacation and sickness by name, all other kinds by code. An empty list means all kinds. */
  vacationVisibleKinds: () => user('vacationVisibleKinds', [], v.array(textOrNumber)),
  /** The users whose absences are shown; null until the user has chosen any. Other programs read the names. */
  absencePeople: () =>
    tenant(
      'appointmentoverview.users',
      null,
      v.nullable(listOf(v.looseObject({ id: v.number(), displayName: v.nullish(v.string()) }))),
    ),
  statisticConsiderInvoiceLedger: () => user('Stistic.Dashboard.onlyRa', true, v.boolean()),

  // Home, navigation and others
  homeWidgetLayouts: () =>
    user<{ widgets: HomeWidget[]; layouts: Partial<GridLayouts> }>(
      'home.widgetLayouts',
      { widgets: defaultHomeWidgets, layouts: defaultHomeWidgetLayouts },
      homePage,
    ),
  /** The phone's column and the grid use different widget names. */
  homeCollapsedWidgets: (device: 'desktop' | 'mobile') =>
    user(`home.widgets.${device}`, device === 'mobile' ? { calendar: true } : {}, flags),
  relevantWidgetVisibleViews: () =>
    user('Relevant Widget Visible Entities', DEFAULT_RELEVANT_WIDGET_VIEW, listOf(entityType)),
  userEnabledShowingBirthdays: () => user('User Enabled Showing Birthdays', true, v.boolean()),
  favoriteLinks: () => user<unknown[]>('favoriteLinks', []),
  pageZoomLevel: () => user('Web.App.Page_Zoom', 100, v.number()),
  /** "True" if the user can create Teams meetings. */
  msTeamsAvailable: () => user('MsTeamsAvailable', null, textOrNull),
  selectedMailboxFolder: () =>
    user('selectedMailboxFolder', null, v.nullable(v.object({ mailbox: v.string(), folder: v.string() }))),
  showProjectAccessGroupRightQuestion: () => user('showProjectAccessGroupRightQuestion', true, v.boolean()),
  isInDemoMode: () => user<boolean>('isInDemoMode', false),

  // Of the user, in one tenant
  tableConfig: ({ entityType, layout }: { entityType: EntityType | 'PositionsArticle'; layout: string }) =>
    tenant<TableConfig | null>(`list.${entityType}.${layout}`, null),
  /** Stores the whole template despite the name, because other programs show it from here. */
  lastUsedDocTemplate: ({ entity, docType }: { entity: EntityType; docType: string }) =>
    tenant<{ id: number; body?: string; fileInfos?: object } | null>(
      `${entity}.${docType}.lastUsedDocTemplateId`,
      null,
      v.nullable(v.looseObject({ id: v.number() })),
    ),
  /** Separate for new mails, answers and forwarded mails: the text of an offer does not fit into an answer. */
  lastUsedEmailTemplate: ({ use }: { use: 'new' | 'answer' | 'forward' }) =>
    tenant(use === 'new' ? 'lastUsedEmailTemplate' : `lastUsedEmailTemplate.${use}`, null, lastUsedText),
  lastUsedEmailSignature: () => tenant('lastUsedEmailSignature', null, lastUsedText),
  overviewWidgetConfig: () => tenant('overview.widgetConfig', {}, flags),
  overviewTimeUnitConfig: () => tenant('overview.timeUnitConfig', 'day', v.picklist(['day', 'week', 'month', 'year'])),
  overviewPersonFilterConfig: () =>
    tenant('overview.personFilterConfig', PersonFilterType.all, v.enum(PersonFilterType)),
  calendarLastViewParams: () => tenant('calendar.lastViewParams', null, v.nullable(calendarViewParams)),
  // Stored apart from `calendarLastViewParams`, so that a view saved under one name does not
  // replace the other. Both use the same schema.
  calendarLastViewParamsPhone: () => tenant('calendar.lastViewParams.phone', null, v.nullable(calendarViewParams)),
  // A view needs an id, a name and an object as `params`; without one of them, that view alone is
  // dropped. Bad fields inside `params` do not cost the view, since `calendarViewParams` replaces
  // them.
  calendarViews: () =>
    tenant<{ id: string; name: string; params: CalendarViewParams }[]>(
      'calendar.views',
      [],
      listOf(v.looseObject({ id: v.string(), name: v.string(), params: calendarViewParams })),
    ),
  calendarDragAndDropAppointments: () => tenant('calendar.dragAndDropAppointments', true, v.boolean()),
  favoritesRegister: () => tenant('Web.App.Favorites.Register', {}, recordOf(listOf(textOrNumber))),
  // Repairs on two levels. `{ a: { x: true, y: 'no' }, b: 1 }` reads as `{ a: { x: true } }`: `b`
  // is no record and goes entirely, while `a` loses just the flag that is not a boolean.
  mailboxFolderVisibility: () => tenant('mailboxFolderVisibility', {}, recordOf(flags)),
  travelReceiptDefaults: () => tenant('travelReceiptDefaults', {}, travelReceiptDefaults),
  // The type is `Partial` because the default has lists for four entity types. For any other type,
  // readers get undefined until a list has been stored.
  searchHistory: () =>
    tenant<Partial<Record<EntityType, SearchHistoryEntry[]>>>(
      'searchHistory',
      { customer: [], supplier: [], project: [], article: [] },
      recordOf(listOf(searchHistoryEntry)),
    ),

  // Of the company, under the names that the server's other programs use: project times
  projectTimeTrackingMarkItemsAsDeductableAutomatically: () =>
    company('Kostenerfassung direkt abrechenbar', null, flagOrNull),
  // The name is the key of the stored value, so spelling, case and umlauts must stay as they are.
  // Under a changed name, a value that is already stored would not be found.
  projectTimeTrackingDeductableWithoutActivity: () =>
    company('kostenerfassung ohne Tätigkeit abrechenbar', null, flagOrNull),
  projectTimeTrackingDeductableByActivity: () =>
    company('kostenerfassung nach Tätigkeit abrechenbar', null, flagOrNull),
  projectTimeTrackingAllowEditForDeducableItems: () => company('Zeiterfassung, Abrechenbare ändern', null, flagOrNull),
  projectTimeTrackingPriceOfCostCalculation: () => company('Eigenleistungen aus Tätigkeit', null, flagOrNull),
  projectTimeTrackingCustomerMandatory: () => company('Kostenerfassung nur mit Kunde', null, flagOrNull),
  // Defaults to true, where the neighbouring settings default to null. The schema still admits
  // null, so a reader can meet all three values.
  projectTimeTrackingProjectMandatory: () => company('Kostenerfassung nur mit Projekt', true, flagOrNull),
  projectTimeTrackingProjectProcessMandatory: () => company('Kostenerfassung nur mit Vorgang', null, flagOrNull),
  projectTimeTrackingContractMandatory: () => company('Kostenerfassung nur mit Auftrag', null, flagOrNull),
  projectTimeTrackingPositionMandatory: () => company('Kostenerfassung nur mit Position', null, flagOrNull),
  projectTimeTrackingActivityMandatory: () => company('Kostenerfassung nur mit Tätigkeit', null, flagOrNull),
  projectTimeTrackingTicketMandatory: () => company('Kostenerfassung nur mit Ticket', null, flagOrNull),
  projectTimeTrackingShowCustomer: () => company('project time tracking show customer', null, flagOrNull),
  // Takes no null, unlike the `flagOrNull` settings around it: a stored null does not pass this
  // schema.
  projectTimeTrackingShowProject: () => company('project time tracking show project', true, v.boolean()),
  projectTimeTrackingShowProjectProcess: () => company('project time tracking show project step', null, flagOrNull),
  projectTimeTrackingShowContract: () => company('project time tracking show order confirmation', null, flagOrNull),
  projectTimeTrackingShowPosition: () =>
    company('project time tracking show order confirmation line', true, v.boolean()),
  projectTimeTrackingShowActivity: () => company('project time tracking show service item', null, flagOrNull),
  projectTimeTrackingShowTicket: () => company('project time tracking show ticket', null, flagOrNull),
  projectTimeTrackingShowCosts: () => company('Kostenerfassung, Kosten anzeigen', null, flagOrNull),
  projectTimeTrackingIntervalUnit: () => company('TimeTrackingTimeUnits', null, textOrNull),

  // Business partners, contacts, ERP documents
  defaultPaymentKindId: () => company('Standardzahlungsart', 0, v.number()),
  defaultPaymentDeadlineDays: () => company('Standard Zahlungsfrist /Tg.', 0, v.number()),
  defaultDunningToleranceDays: () => company('Standard Mahntoleranz /tg.', 0, v.number()),
  defaultSkontoPercent: () => company('Standard Skonto (%)', 0, v.number()),
  defaultSkontoDeadlineDays: () => company('Standard Skontofrist /tg.', 0, v.number()),
  defaultCustomerGroupId: () => company('StandardGroup_KundenGr', 0, v.number()),
  defaultSupplierGroupId: () => company('StandardGroup_LieferantenGr', 0, v.number()),
  /** True: the first contact is not suggested as the main contact. */
  mainContactFlag: () => company('hauptansprechpartner nicht setzen', false, v.boolean()),
  erpAdditionalAddress3Name: () => company('Nebenadresse 3', '', v.string()),
  erpShowAdditionalAddress3: () => company('ERP.ShowAdditionalAddress3', false, v.boolean()),
  rtfTextsInERP: () => company('RTF Kopf-/Fusstexte in ERP-Dokumenten', true, v.boolean()),
  inboundInvoiceExpireDateCalculationByDateOfReceipt: () =>
    company('RE Fälligkeitsberechnung nach Eingangsdatum', false, v.boolean()),
  projectCaptions: () => company('Projekt-Captions', null, v.nullable(projectCaptions)),

  // Communication, calendar, vacations and others
  /** The id of the default template of each kind. */
  standardEmailTemplates: () => company<StandardTemplates>('StandardEMailTemplates', noTemplates),
  // Undefined is a regular value here and means that there is no default template. `v.optional`
  // makes the schema agree with that.
  defaultEmailTemplate: () => company('DefaultMailTemplateId', undefined, v.optional(v.string())),
  defaultTicketSenderAddress: () => company('Standardabsender für Ticketbenachrichtigungen', '', v.string()),
  isTicketSolutionRequiered: () => company('Pflichtfeld Ticketlösung', false, v.boolean()),
  msTeams: () => company('MS-Teams', false, v.boolean()),
  canChangeApprovalPerson: () => company('wechseldesurlaubsgenehmigerserlauben', false, v.boolean()),
  adminEnabledShowingBirthdays: () => company('Admin Enabled Showing Birthdays', true, v.boolean()),
  // Spreads a descriptor that has no schema and adds its own parser, because the stored text has
  // to be turned into a boolean, not just checked.
  isOnPremiseEnvironment: (): SettingDescriptor<boolean | null> => ({
    ...company<boolean | null>('IsOnpremiseEnvironment', null),
    // Compares with the exact text: 'True' gives true, while any other value, such as 'true' or
    // the boolean true, gives false. Null can come from the default but not from this parser.
    parseFn: (stored) => stored === 'True',
  }),

  // Of the company, in one tenant: reports
  simpleReportConf: () => companyTenant('simpleReportConf', simpleReportDefaults, simpleReportConf),
  crystalReportOptGlobalConf: () => companyTenant('crystalReportOptGlobalConf', {}, CrystalReportOptGlobalConfSchema),
  crystalReportOptUserConf: () => companyTenant('crystalReportOptUserConf', {}, CrystalReportOptUserConfSchema),
}

type OfEntity = { entityType: EntityType }
/** The kind of file page or preview: "customer", "project", "business-partner" … */
type OfFile = { fileType: string }

/** Defines a setting of one scope. Without a schema every stored value is valid, even null. */
const settingOf =
  (scope: SettingScope) =>
  <T>(name: string, defaultValue: T, schema?: v.GenericSchema<unknown, T>): SettingDescriptor<T> => ({
    name,
    scope,
    defaultValue,
    ...(schema && { parseFn: v.parser(schema) }),
  })

/**
 * The scope is bound first and the name later, so that the value's type is inferred anew at each
 * call from the default and the schema. Where no schema is passed, the descriptor has no `parseFn`
 * key at all.
 */
const user = settingOf('user')
const tenant = settingOf('tenant')
const company = settingOf('global')
const companyTenant = settingOf('global-tenant')

type Read<S extends v.GenericSchema> = v.InferOutput<S>
/**
 * Lists and records without their unreadable entries: other programs and versions write them, too, and one strange entry
 * must not hide the others.
 */
const listOf = <S extends v.GenericSchema>(entry: S) =>
  v.pipe(
    v.array(v.unknown()),
    v.transform((stored) => stored.filter((one) => v.is(entry, one)).map((one): Read<S> => v.parse(entry, one))),
  )
/**
 * With booleans as entries, `{ a: true, b: 'x' }` reads as `{ a: true }`. If no entry is readable
 * the result is `{}`, but a stored value that is no object, such as a text, still fails as a
 * whole.
 */
const recordOf = <S extends v.GenericSchema>(entry: S) =>
  v.pipe(
    v.record(v.string(), v.unknown()),
    v.transform((stored) => {
      // The values are declared as unknown above, so that a bad one gets as far as this filter
      // instead of failing the record.
      const readable = Object.entries(stored).filter(([, one]) => v.is(entry, one))
      // `v.is` answers just yes or no. Parsing is needed as well, because it returns the value
      // with the transforms and fallbacks of `entry` applied.
      return Object.fromEntries(readable.map(([key, one]): [string, Read<S>] => [key, v.parse(entry, one)]))
    }),
  )

/**
 * Accepts the names that are keys of `entityDefinitions`, so a stored type that has since been
 * removed there is rejected. The `typeof` test comes first because `in` would convert a number to
 * a key.
 */
const entityType = v.custom<EntityType>((value) => typeof value === 'string' && value in entityDefinitions)
/**
 * `v.object` leaves out keys it does not know: `{ width: 300, height: 9 }` reads as `{ width: 300
 * }`. No range is checked, so zero passes too.
 */
const width = v.object({ width: v.number() })
const height = v.object({ height: v.number() })
const flags = recordOf(v.boolean())
const textOrNull = v.nullable(v.string())
const flagOrNull = v.nullable(v.boolean())
/**
 * Keeps the type as stored, so 5 and '5' stay different values when they are compared.
 */
const textOrNumber = v.union([v.string(), v.number()])
/** The text module that was used last. Other programs store more fields in it. */
const lastUsedText = v.nullable(v.object({ id: textOrNumber, name: v.string(), __typename: v.string() }))
const borders = v.object({ vertical: v.boolean(), horizontal: v.boolean() })

/** One value for each screen width. */
const perWidth = <const V extends readonly string[]>(values: V) => recordOf(v.picklist(values))

/**
 * The values are checked, but not the names of the widths: `{ sm: 'cards', lg: 'rows' }` reads as
 * `{ sm: 'cards' }`. Readers therefore need a layout of their own for a width that is missing.
 */
const tableLayout = perWidth(['table', 'cards'])
type ListLayouts = v.InferOutput<typeof tableLayout>
/** The widgets validate their own content when they are drawn. */
const arrangements = v.object({
  layouts: v.array(v.custom<Partial<GridLayouts>>((value) => typeof value === 'object')),
})
const fileViewMode = perWidth(['list', 'tiles', 'individual'])
/**
 * `sm` is just a sample key here. All widths share one picklist, so any of them would give the
 * same union.
 */
export type FileViewMode = NonNullable<v.InferOutput<typeof fileViewMode>['sm']>

/**
 * A filter compares one key with a number or a boolean. One that compares with a text is dropped,
 * and the others in the list remain.
 */
const pickerFilters = listOf(
  v.object({ key: v.string(), query: v.object({ $eq: v.union([v.number(), v.boolean()]) }) }),
)

/**
 * Unreadable entries inside the three fields are dropped, but the fields themselves are required.
 * `{ visibility: [], order: [] }` fails as a whole because `width` is missing.
 */
const positionsConfig = v.object({
  visibility: listOf(v.string()),
  order: listOf(v.string()),
  width: recordOf(v.number()),
})

/** The details of a record that a file page can show, and whether they are on by default. */
const fileDisplayItems = {
  address: true,
  number: true,
  phone: true,
  contactOptions: true,
  group: true,
  firstContact: true,
  subscriptionContract: false,
  opportunities: false,
  payment: true,
  sales: false,
  contactList: true,
  categories: true,
  relations: true,
  note: true,
  budget: true,
  created: true,
  customerSupplier: true,
  kind: true,
  parentProject: true,
  projectPeriod: false,
  projectDirectory: true,
  showFunctionInAddress: true,
  status: true,
  website: true,
  openDuePositions: false,
  internalProjectLeaders: false,
  customerProjectLeaders: false,
  eventPeriod: false,
}
/**
 * Taken from the keys of the defaults, so an item added there is known to the type and to the
 * schema below at once.
 */
export type FileDisplayItem = keyof typeof fileDisplayItems
/**
 * A stored record may contain just some of the items, and the missing ones are not filled in from
 * the defaults. A key outside `fileDisplayItems` fails the whole record, so removing an item there
 * makes records that still contain it unreadable.
 */
const fileSettings = v.record(v.picklist(Object.keys(fileDisplayItems) as FileDisplayItem[]), v.boolean())

/**
 * The field may be absent, undefined or null, and readers should treat the three alike. A value
 * that is present must still match the schema completely.
 */
const maybe = <S extends v.GenericSchema>(schema: S) => v.optional(v.nullable(schema))

const numberOrText = v.union([v.number(), v.string()])
/**
 * Only the title is required, but a part of `toApply` that is present must be complete. A project
 * without its `number` makes the whole template invalid, and `listOf` then drops it. Ticket ids
 * are text, while the other ids are numbers.
 */
const timeTrackingTemplate = v.object({
  title: v.string(),
  subtitle1: v.optional(v.string()),
  subtitle2: v.optional(v.string()),
  subtitle3: v.optional(v.string()),
  subtitle4: v.optional(v.string()),
  toApply: maybe(
    v.object({
      project: maybe(v.object({ id: v.number(), number: v.string(), name: v.string(), __typename: v.string() })),
      projectProcess: maybe(v.object({ id: v.number(), process: v.string(), __typename: v.string() })),
      businessPartner: maybe(
        v.object({ id: v.number(), name: v.string(), website: v.nullish(v.string()), __typename: v.string() }),
      ),
      contract: maybe(
        v.object({ id: v.number(), contractNumber: numberOrText, note: v.nullish(v.string()), __typename: v.string() }),
      ),
      // The number is needed to book hours on a ticket, but other programs do not store it.
      ticket: maybe(v.object({ id: v.string(), title: v.string(), number: v.nullish(numberOrText) })),
    }),
  ),
})
export type TimeTrackingTemplate = v.InferOutput<typeof timeTrackingTemplate>

/** Templates for filling in a project time. */
export const timeTrackingTemplatesSchema = listOf(timeTrackingTemplate)

/**
 * Supplies the keys of the default display settings. A stored record replaces that default as a
 * whole, so a list added here later has no entry for users who have already stored theirs.
 */
const templateLists = ['last', 'task', 'contract', 'project', 'appointment', 'ticket']
/** Which template lists are shown, and with how many entries. */
const timeTrackingTemplateDisplaySchema = recordOf(v.object({ show: v.boolean(), count: v.number() }))

const DEFAULT_VISIBLE_ERP_COLUMNS = [
  'number',
  'longtext',
  'amount',
  'unit',
  'singlePriceNet',
  'discount',
  'insteadOfTotalPrice',
  'totalPriceNet',
]
/**
 * The entities share this one object as their default. Code that changes it in place would change
 * the default for the others, so copy it before editing.
 */
const DEFAULT_ERP_POSITIONS_CONFIG = { visibility: DEFAULT_VISIBLE_ERP_COLUMNS, order: [], width: {} }
const DEFAULT_FILE_WIDGET_LAYOUTS: { layouts: Partial<GridLayouts>[] } = { layouts: [] }
const DEFAULT_TABLE_LAYOUT_BORDERS = { vertical: false, horizontal: true }
export const DEFAULT_RELEVANT_WIDGET_VIEW: EntityType[] = [
  'task',
  'appointment',
  'ticket',
  'timeTracking',
  'vacation',
  'salesOpportunities',
  'travelReceipts',
]
/**
 * Derived when the module loads, so a new document kind marked `isPurchase` joins the suppliers'
 * group of `lastBomVariant` without a change here.
 */
export const SUPPLIER_ERP_ENTITIES: EntityType[] = documentKinds.filter((kind) => recordKinds[kind].isPurchase)

/**
 * The values are what gets stored and checked, not the keys. For `me`, the setting holds 'mine',
 * and a stored 'me' would be rejected.
 */
export const PersonFilterType = { all: 'all', department: 'department', me: 'mine' } as const
export const SimpleReportSignatureNameSource = {
  user: 'user',
  user2: 'user2',
  contact: 'contact',
  additionalContact1: 'additionalContact1',
  additionalContact2: 'additionalContact2',
  additionalContact3: 'additionalContact3',
} as const

/**
 * `id` ties a widget to its places: the `i` of a `GridLayoutItem` holds the same text. A widget
 * can exist without a place in a layout, as `timeTracker` does in the defaults.
 */
export interface HomeWidget {
  id: string
  type: string
  title?: string
  /** Only for lists. */
  definition?: HomeWidgetDefinition
  /** Only for groups. */
  subWidgetIds?: string[]
}
export interface HomeWidgetDefinition {
  entity?: EntityType
  /** By column id; `field` is the server's field if it differs from the id. */
  filters?: { id: string; field?: string; value: unknown }[]
  /** Values that all records of the list share, as JSON. */
  presetFields?: string | null
  customizedTitle?: string | null
}
export interface GridLayoutItem {
  /** The id of the widget. */
  i: string
  x: number
  y: number
  w: number
  h: number
  minW?: number
  minH?: number
}
/**
 * A complete set has a list for each of the five widths. Stored layouts are typed as `Partial` of
 * this, so readers must expect some widths to be missing.
 */
export type GridLayouts = Record<'lg' | 'md' | 'sm' | 'xs' | 'xxs', GridLayoutItem[]>

/**
 * Text of the wrong type becomes undefined instead of failing the object around it.
 */
const text = v.fallback(v.optional(v.string()), undefined)
/**
 * Only a bad `id` or `type` makes a widget unreadable; the other known fields fall back. `{ id:
 * 'a', type: 'b', title: 5 }` stays in the list with an undefined title. The loose objects keep
 * unknown fields, so these are still there when the widgets are saved again.
 */
const homeWidget = v.looseObject({
  id: v.string(),
  type: v.string(),
  title: text,
  definition: v.fallback(
    v.optional(
      v.looseObject({
        entity: v.fallback(v.optional(entityType), undefined),
        filters: v.fallback(v.optional(listOf(v.looseObject({ id: v.string(), field: text, value: v.unknown() }))), []),
        presetFields: v.fallback(v.nullish(v.string()), null),
        customizedTitle: v.fallback(v.nullish(v.string()), null),
      }),
    ),
    undefined,
  ),
  subWidgetIds: v.fallback(v.optional(listOf(v.string())), undefined),
})
/** The grid validates the positions when it is drawn. */
const homePage = v.object({
  widgets: v.fallback(listOf(homeWidget), []),
  layouts: v.fallback(
    v.custom<Partial<GridLayouts>>((value) => typeof value === 'object'),
    {},
  ),
})

/** Widgets without settings that exist only once. Their type is also their id. */
const standingWidgets = ['calendarWidget', 'overviewWidget', 'relevantWidget', 'timeTracker'] as const
export type StandingWidget = (typeof standingWidgets)[number]

/** Applies until users arrange their home page. After that, they only see a new standing widget if they reset it. */
const defaultHomeWidgets: HomeWidget[] = standingWidgets.map((type) => ({ id: type, type }))

/**
 * The widgets that are placed all get the width `w`, and the calendar starts at column 6. With
 * `homeGrid(1, 1, 5)` the other two cover columns 1 to 5 and the calendar 6 to 10. Their heights
 * add up to the calendar's, 5 + 8 = 13, so change the three together.
 */
function homeGrid(relevantX: number, overviewX: number, w: number): GridLayoutItem[] {
  // The `Record` type demands an entry for each standing widget. Whoever adds one must give it a
  // place or an explicit null, or the code does not compile.
  const places: Record<StandingWidget, Pick<GridLayoutItem, 'x' | 'y' | 'h'> | null> = {
    relevantWidget: { x: relevantX, y: 0, h: 5 },
    overviewWidget: { x: overviewX, y: 4, h: 8 },
    calendarWidget: { x: 6, y: 0, h: 13 },
    // Only shown on phones.
    timeTracker: null,
  }
  // A null place yields no item, so `timeTracker` is left out. For `homeGrid(1, 1, 5)` the first
  // item is `{ i: 'relevantWidget', x: 1, y: 0, h: 5, w: 5, minW: 2, minH: 3 }`.
  return Object.entries(places).flatMap(([i, place]) => (place ? { i, ...place, w, minW: 2, minH: 3 } : []))
}
const defaultHomeWidgetLayouts: GridLayouts = {
  lg: homeGrid(1, 1, 5),
  md: homeGrid(0, 0, 6),
  sm: homeGrid(0, 0, 6),
  xs: homeGrid(0, 2, 12),
  xxs: homeGrid(2, 2, 4),
}

/** The user's changes to the columns of a list. Everything that is missing is as the list defines it. */
export interface TableConfig {
  order?: string[]
  columns?: Record<string, { width?: number; hidden?: boolean }>
}
/** A record that the user has found or opened before. */
export interface SearchHistoryEntry {
  id: string
  number: string
  name: string
  website?: string | null
  /** Milliseconds since 1970. */
  lastUsed: number
}

/**
 * Brings stored entries to one shape: `{ id: 12, number: null }` reads as id '12', an empty
 * number, an empty name and `lastUsed` 0. Zero is the year 1970, so such an entry counts as older
 * than any real one. An entry without an id is unreadable and is dropped by `listOf`.
 */
const searchHistoryEntry = v.looseObject({
  id: v.pipe(textOrNumber, v.transform(String)),
  number: v.pipe(v.nullish(textOrNumber, ''), v.transform(String)),
  name: v.nullish(v.string(), ''),
  website: v.nullish(v.string()),
  lastUsed: v.fallback(v.number(), 0),
})

/**
 * Repairs in two steps: `[1, 'x', 2]` reads as `[1, 2]`, and a value that is no list at all, such
 * as null, reads as `[]`.
 */
const ids = v.fallback(listOf(v.number()), [])
/** What the calendar shows: users, kinds of appointments and days. Older views lack some fields. */
const calendarViewParams = v.object({
  userIds: ids,
  focusedUserIds: ids,
  appointmentStates: ids,
  range: v.fallback(v.string(), ''),
  groupMode: v.fallback(v.string(), ''),
})
export type CalendarViewParams = v.InferOutput<typeof calendarViewParams>

/**
 * All three fields are required, and a variant outside the list makes the stored value unreadable.
 * A style that users may have stored must therefore stay in the picklist.
 */
const bomVariant = v.object({
  articleId: v.number(),
  variant: v.picklist(['BOM_STYLE_1', 'BOM_STYLE_2', 'BOM_STYLE_3', 'BOM_STYLE_4', 'BOM_STYLE_5', 'BOM_STYLE_6']),
  noShow: v.boolean(),
})

/**
 * The captions are read all or none: if one is missing or null, the whole object fails. The
 * catalogue allows null in place of the object, but not for a single caption.
 */
const projectCaptions = v.object({
  CaptionProjektleiterExtern: v.string(),
  CaptionProjektleiterIntern: v.string(),
  CaptionDatum1: v.string(),
  CaptionDatum2: v.string(),
  CaptionDatum3: v.string(),
  CaptionDatum4: v.string(),
})

/** All fields are optional: the form stores only those that are filled in. */
const travelReceiptDefaults = v.partial(
  v.object({
    vat1: v.nullable(v.number()),
    vat2: v.nullable(v.number()),
    vat3: v.nullable(v.number()),
    paymentMethod: v.nullable(v.object({ id: v.number(), name: v.string() })),
    paymentKind: v.nullable(v.number()),
    receiptKind: v.unknown(),
    enumReceiptKind: v.nullable(
      v.picklist([
        'OHNE',
        'FAHRTKOSTEN',
        'UEBERNACHTUNG',
        'VERPFLEGUNG',
        'BEWIRTUNG',
        'KOMMUNIKATION',
        'SONSTIGE',
        'PAUSCHBETRAG',
      ]),
    ),
  }),
)

/** In points; 20 mm. */
const SIDE_MARGIN = 57

/**
 * Also the source of the type and the schema: `simpleReportConf` takes each field's type from the
 * value here. A new default must be a text, a number, a boolean or an array, since the lookup
 * there knows no other. Stored objects that lack the new field no longer pass, because every field
 * is required.
 */
const simpleReportDefaults = {
  pageFooterHtml: '',
  pageHeaderHtml: '',
  logoWidth: 150,
  senderName: '',
  senderStreet: '',
  senderCity: '',
  senderPostalCode: '',
  senderFontColor: '',
  headerMarginTop: 30,
  headerMarginBottom: 0,
  headerMarginRight: SIDE_MARGIN,
  headerMarginLeft: SIDE_MARGIN,
  footerMarginTop: 20,
  footerMarginBottom: 30,
  footerMarginRight: SIDE_MARGIN,
  footerMarginLeft: SIDE_MARGIN,
  footerColumns: [] as unknown[],
  metaShowClientNumber: true,
  metaShowContact: true,
  metaShowDate: true,
  metaShowEMail: true,
  metaShowPhoneNumber: true,
  metaShowHeaderText: true,
  metaShowFooterText: true,
  positionShowAdditionalText: true,
  positionShowPrices: true,
  pageMarginTop: 100,
  pageMarginBottom: 75,
  pageMarginRight: SIDE_MARGIN,
  pageMarginLeft: SIDE_MARGIN,
}
export type SimpleReportConf = typeof simpleReportDefaults
/** Every field is required and has the type of its default. */
const simpleReportConf = v.object(
  Object.fromEntries(
    Object.entries(simpleReportDefaults).map(([name, value]) => [
      name,
      Array.isArray(value)
        ? v.array(v.unknown())
        : { string: v.string(), number: v.number(), boolean: v.boolean() }[typeof value as 'string'],
    ]),
  ),
) as unknown as v.GenericSchema<unknown, SimpleReportConf>

/**
 * States for each option what applies by default and whether users may change it. The users' own
 * values have the schema below, and both identify an option by `reportId` and `optionId`.
 */
const CrystalReportOptConfSchema = v.object({
  reportId: v.number(),
  options: v.array(v.object({ optionId: v.number(), defaultValue: v.boolean(), userEditAllowed: v.boolean() })),
})
/**
 * The options are a strict list: one malformed option fails its whole report. The `listOf` around
 * the reports then drops that report and keeps the others.
 */
const CrystalReportOptValuesSchema = v.object({
  reportId: v.number(),
  options: v.array(v.object({ optionId: v.number(), value: v.boolean() })),
})
/** Keyed by the object type of the document. */
const CrystalReportOptGlobalConfSchema = recordOf(listOf(CrystalReportOptConfSchema))
/**
 * Keyed like the global settings, with a list of reports under each key. If one list holds a
 * readable and an unreadable report, the readable one stays; a key whose value is no list is
 * dropped.
 */
const CrystalReportOptUserConfSchema = recordOf(listOf(CrystalReportOptValuesSchema))

/** The purposes of e-mail templates. */
export const eMailTemplateKinds = [
  'KEINE',
  'TICKET',
  'SALES_OPPORTUNITY',
  'INVOICE_REMINDER',
  'E_INVOICE_WARNING',
  'OFFER',
  'BOOKING',
  'INVOICE',
  'DELIVERY_NOTE',
  'ORDER',
  'INQUIRY',
  'TICKET_FOLLOW_UP',
  'MAIL_NOTIFICATION',
  'APPOINTMENT_NOTIFICATION',
  'MFA_CODE',
  'ERP_OBJECTS',
] as const
/**
 * An id may be a number or a text, and null stands for no template. The catalogue entry has no
 * schema, so these types are not checked when a stored value is read.
 */
type StandardTemplates = Record<(typeof eMailTemplateKinds)[number], number | string | null>
/**
 * Gives each kind an explicit null, so a lookup in the default yields null, not undefined. The
 * cast is needed because `Object.fromEntries` does not keep the names of the keys in its type.
 */
const noTemplates = Object.fromEntries(eMailTemplateKinds.map((kind) => [kind, null])) as StandardTemplates
