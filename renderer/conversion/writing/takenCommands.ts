// The commands that LaTeX and the packages of every export have, as far as an import keeps them: a
// kept one of that name does something else there, or stops LaTeX. Only some may stand as they are.
// `latexCompiles.test.ts` sets each of those. The others come from TeX itself, asked for every name in
// the files that such a document reads. It was asked in front of "\begin{document}", where definitions
// of kept commands stand: the package for units takes only what nobody has defined there.

const split = (names: string): readonly string[] => names.trim().split(/\s+/);

const inText = split(`
  appendix flushbottom footnotemark hfill item languagename LaTeXe listoffigures listoftables
  narrower normalsize pagebreak par qc qcomma scriptsize small textdagger textminus textparagraph
  textperiodcentered texttildelow theequation thefigure thepage thesection today ttfamily
  verbvisiblespace`);
const inMath = split(`
  acot acsc asec cross crossproduct curl dd differential displaystyle divergence dotproduct erf
  footnotemark grad gradient languagename laplacian LaTeXe mathparagraph mathsection normalsize
  principalvalue PV qc qcomma rank Res scriptscriptstyle scriptsize scriptstyle small textdagger textminus
  textparagraph textperiodcentered textstyle texttildelow theequation thefigure thepage thesection
  today Tr tr trace var variation vdot verbvisiblespace vnabla`);

/** Alone, and with arguments in braces. */
export const settable = {
  text: {
    alone: new Set(inText),
    before: new Set([
      ...inText,
      ...split(`ang bibitem caption cite colorbox complexnum eqref fbox fcolorbox footnotetext framebox
        hphantom includegraphics input label lowercase makebox MakeLowercase MakeTitlecase
        MakeUppercase marginpar NoCaseChange num numlist numrange oldstylenums pageref parbox
        paulimatrix pgfmathrandominteger pgfmathsetmacro pgfmathtruncatemacro phantom qq qqtext qty qtylist qtyrange quantity raisebox ref reflectbox
        resizebox rlap rotatebox scalebox SI si SIlist SIrange smash tablenum tabularx textsubscript
        unit uppercase vphantom`),
    ]),
  },
  math: {
    alone: new Set(inMath),
    before: new Set([
      ...inMath,
      ...split(`absolutevalue acomm Acute ang anticommutator Bar bmqty bqty braket Check colorbox comm
        commutator complexnum dbinom derivative Dot dv dyad eqref ev eval evaluated
        expectationvalue fbox fcolorbox fdv flatfrac flushbottom footnotetext framebox
        functionalderivative genfrac Grave hdotsfor hphantom IfFileExists includegraphics
        innerproduct input ip ketbra label leftroot makebox MakeLowercase MakeTitlecase
        MakeUppercase mathbf mathbin mathcal mathclose mathopen mathrm matrixdeterminant
        matrixquantity mqty narrower NoCaseChange num numlist numrange oldstylenums op order
        outerproduct overleftrightarrow pagebreak pageref parbox partialderivative
        paulimatrix pb pdv phantom pmod Pmqty pmqty pod poissonbracket pqty qq qqtext qty
        qtylist qtyrange quantity raisebox raisetag ref reflectbox resizebox rlap rotatebox
        sbmqty scalebox SI si sideset SIlist SIrange smallmatrixdeterminant
        smallmatrixquantity smash sPmqty spmqty substack svmqty tablenum tag tbinom
        textsubscript Tilde underleftarrow underleftrightarrow underrightarrow unit uproot
        vb vectorarrow vectorbold vectorunit vmqty vphantom vqty vu`),
    ]),
  },
};

/** Of packages that only some exports have. They need their arguments. */
export const optional = new Set(
  split(`
    autoref captionof ce citealp Citealt citealt Citeauthor citeauthor citenum Citep citep Citet
    citet citeyear citeyearpar cpageref Cref cref crefrange ding hyperlink hyperref hypertarget
    labelcref nameref nolinkurl path subcaption subfigure subfloat subref subtable`),
);

/** Of the package for Z, which has them for its formulas: elsewhere LaTeX stops at them. */
export const betweenRows = new Set(["also", "derive"]);

const taken = new Set([
  ...settable.text.before,
  ...settable.math.before,
  ...split(`
    a above abovecaptionskip abovedisplayshortskip abovedisplayskip aboverulesep abovetopsep
    abovewithdelims abstract abstractname accent acomm acommutator ActivateGenericHook active
    addlinespace addpenalty AddToHook AddToHookNext AddToNoCaseChangeList addtranslation
    addtranslationfallback addvspace adjdemerits adjustUCRBG admat advance afterassignment
    AfterEndDocument AfterEndEnvironment AfterEndPreamble aftergroup aftergroupdef aftergroupedef
    AfterPreamble alglanguage algloopdefx align alignat alignedat allocationnumber
    allowdisplaybreaks Alph alph amatrix AmS AmSfont And and antidiagonalmatrix appendixname appto
    apptocmd arabic argclose argopen ArgumentSpecification arraybackslash arraycolsep arrayrulewidth
    arraystretch Arrowvert arrowvert asciispace AtBeginDocument AtBeginDvi AtBeginEnvironment
    AtEndDocument AtEndDvi AtEndEnvironment AtEndOfClass AtEndOfPackage AtEndPreamble atop
    atopwithdelims b badness baselanguage baselineskip baselinestretch batchmode Bbb
    BeforeBeginEnvironment begin begingroup beginL beginpgfgraphicnamed beginR belowbottomsep
    belowcaptionskip belowdisplayshortskip belowdisplayskip belowrulesep bezier bfdefault bfseries
    bgroup bibcite bibdata bibindent bibliography bibstyle Big big Bigg bigg Biggl biggl Biggm biggm
    Biggr biggr Bigl bigl Bigm bigm Bigr bigr bigskipamount bigstrutjot binoppenalty blendcolors
    blendcolorsfalse blendcolorstrue bold boldmath boldsymbol BooleanFalse BooleanTrue boolfalse
    booltrue bordermatrix botmark botmarks bottomfraction bottomrule box boxframe boxmaxdepth Bqty
    brace braceld bracelu bracerd braceru braces bracevert brack breakforeach Breve brokenpenalty
    buildrel c cal CalculateCos CalculateSin CalculateTan CancelColor cancelto capitalacute
    capitalbreve capitalcaron capitalcedilla capitalcircumflex capitaldieresis capitaldotaccent
    capitalgrave capitalhungarumlaut capitalmacron capitalnewtie capitalogonek capitalring
    capitaltie capitaltilde CaseSwitch catcode cdotp center centering centerline char chardef
    CheckCommand CheckEncodingSubset choose circle citation clap ClassError ClassInfo ClassNote
    ClassNoteNoLine ClassWarning ClassWarningNoLine cleaders cleardoublepage ClearHookNext
    ClearHookRule clearpage cline closein closeout clubpenalties clubpenalty cmidrule cmidrulekern
    cmidrulesep cmidrulewidth color colorblend colorlet colormask colornameprefix colorseriescycle
    columnsep columnseprule columnwidth complexqty contentsline contentsname ContinuedFloat
    convertcolorsDfalse convertcolorsDtrue convertcolorspec convertcolorsUfalse convertcolorsUtrue
    convertMPtoPDF copy count countdef counterwithin counterwithout cp cr crcr csappto csdef
    csdimdef csdimgdef cseappto csedef csepreto csexpandonce csgappto csgdef csgluedef csgluegdef
    csgpreto csgundef cslet csletcs csmeaning csmudef csmugdef csname csnumdef csnumgdef cspreto
    csshow csundef csuse csxappto csxdef csxpreto CurrentFile CurrentFilePath CurrentFilePathUsed
    CurrentFileUsed currentgrouplevel currentgrouptype currentifbranch currentiflevel currentiftype
    CurrentOption d dashbox day dblfloatpagefraction dblfloatsep dbltextfloatsep dbltopfraction Ddot
    deadcycles DebugHooksOff DebugHooksOn DebugMarksOff DebugMarksOn DebugShipoutsOff
    DebugShipoutsOn DeclareBinaryPrefix DeclareCaseChangeEquivalent DeclareCommandCopy
    DeclareCurrentRelease DeclareDefaultHookRule DeclareDictTranslation DeclareDocumentCommand
    DeclareDocumentEnvironment DeclareEmphSequence DeclareEncodingSubset DeclareErrorFont
    DeclareExpandableDocumentCommand DeclareFixedFont DeclareFontEncoding
    DeclareFontEncodingDefaults DeclareFontFamily DeclareFontFamilySubstitution
    DeclareFontSeriesChangeRule DeclareFontSeriesDefault DeclareFontShape DeclareFontShapeChangeRule
    DeclareFontSubstitution DeclareGraphicsRule DeclareHookRule DeclareKeys DeclareLanguage
    DeclareLanguageAlias DeclareLanguageDialect DeclareListParser DeclareMathAccent
    DeclareMathAlphabet DeclareMathDelimiter DeclareMathOperator DeclareMathRadical DeclareMathSizes
    DeclareMathSymbol DeclareMathVersion DeclareOldFontCommand DeclareOption DeclarePreloadSizes
    DeclareRelease DeclareRobustCommand DeclareSIPostPower DeclareSIPower DeclareSIPrefix
    DeclareSIPrePower DeclareSIQualifier DeclareSIUnit DeclareSizeFunction DeclareSymbolFont
    DeclareSymbolFontAlphabet DeclareTextAccent DeclareTextAccentDefault DeclareTextCommand
    DeclareTextCommandDefault DeclareTextComposite DeclareTextCompositeCommand
    DeclareTextFontCommand DeclareTextSymbol DeclareTextSymbolDefault DeclareTranslation
    declaretranslation DeclareTranslationFallback declaretranslationfallback DeclareUnicodeCharacter
    DeclareUnknownKeyHandler def defaultaddspace defaulthyphenchar defaultscriptratio
    defaultscriptscriptratio defaultskewchar defcounter definecolors definecolorseries
    definecolorset definecolorsfalse definecolorstrue DefineNamedColor definetranslation
    definetranslationfallback deflength delcode delimiter delimiterfactor delimitershortfall
    description descriptionlabel detokenize dh diagonalmatrix diffd dimdef dimen dimendef dimeval
    dimexpr dimgdef DisableGenericHook DisableHook DiscardShipoutBox discretionary displaybreak
    displayindent displaylimits displaylines displaymath displaywidowpenalties displaywidowpenalty
    displaywidth divide divisionsymbol dmat do docsvlist document DocumentMetadata dolistcsloop
    dolistloop dospecials dotfill doublehyphendemerits doublerulesep downbracefill dp dump dv eappto
    edef efcode egroup eject else em emergencystretch emforce eminnershape empty emreset
    encodingdefault end endalign endaligned endarray endcenter endcsname enddisplaymath enddocument
    endenumerate endeqnarray endequation endfigure endfilecontents endflushleft endflushright
    endgather endgraf endgroup EndIncludeInRelease endinput enditemize endL endline endlinechar
    endlist endlrbox endmath endmathdisplay endmatrix endminipage EndModuleRelease endmultline
    endpgfextra endpgfgraphicnamed endpgfidscope endpgfinterruptboundingbox endpgfinterruptpath
    endpgfinterruptpicture endpgfkeysinterruptkeyfilter endpgflowlevelscope endpgfonlayer
    endpgfpicture endpgfpictureboxed endpgfscope endpgftransparencygroup endpgfviewboxscope
    endpicture endquotation endR endsloppypar endsplit endsubarray endsubequations endtabbing
    endtable endtabular endtikzfadingfrompicture endtikzpicture endtitlepage endtrivlist endverbatim
    enskip enumerate epreto epstopdfcall epstopdfDeclareGraphicsRule epstopdfsetup eqnarray eqno
    equation errhelp errmessage errorcontextlines errorstopmode escapechar eTeXrevision eTeXversion
    ev evensidemargin everycr everydisplay everyeof everyhbox everyjob everymath everypar everyvbox
    ExecuteOptions exhyphenpenalty expandafter ExpandArgs expanded expandonce ExplFileDate
    ExplLoaderFileDate ExplSyntaxOff ExplSyntaxOn extracolsep extractcolorspec extractcolorspecs
    extrafloats extrarowheight extratabsurround fam familydefault fboxrule fboxsep fbraces
    fderivative fdv fi figure figurename filbreak filecontents filedate fileversion fill
    finalhyphendemerits firsthline FirstMark firstmark firstmarks fixedddots fixediddots fixedvdots
    flalign floatingpenalty floatpagefraction floatsep flushleft flushright fmtname fmtversion
    fnsymbol font fontchardp fontcharht fontcharic fontcharwd fontdimen fontfamily fontname
    fontseriesforce fontshapeforce fontsize fontsubfuzz footins footnoterule footnotesep
    footnotesize footref footskip forcsvlist foreach foreignlanguage forlistcsloop forlistloop
    fpeval frak frame fussy futurelet futurenonspacelet gappto gather gdef GenericError GenericInfo
    GenericWarning GetDocumentCommandArgSpec GetDocumentEnvironmentArgSpec GetGinDriver GetIdInfo
    GetLCTranslation GetLCTranslationFor GetLCTranslationForWarn GetLCTranslationWarn gets
    GetTranslation GetTranslationFor GetTranslationForWarn GetTranslationWarn global
    globalcolorsfalse globaldefs glossary gluedef glueexpr gluegdef glueshrink glueshrinkorder
    gluestretch gluestretchorder gluetomu goodbreak gpreto gundef H halign hangafter hangindent Hat
    hbadness hdots headheight headsep heavyrulewidth hfilneg hfuzz hglue hideoutput hideskip
    hidewidth hline hoffset holdinginserts homework hrule hsize hskip hspace ht Huge huge hyphenchar
    hyphenpenalty ialign identitymatrix IeC if ifalephtex ifblank IfBlankF IfBlankT IfBlankTF
    ifblendcolors ifbool IfBooleanF IfBooleanT IfBooleanTF ifboolexpe ifboolexpr ifcase ifcat
    IfClassAtLeastTF IfClassLoadedTF IfClassLoadedWithOptionsTF ifconvertcolorsD ifconvertcolorsU
    ifcscounter ifcsdef ifcsdimen ifcsempty ifcsequal ifcslength ifcsltxprotect ifcsmacro ifcsname
    ifcsparam ifcsprefix ifcsprotected ifcsstrequal ifcsstring ifcsundef ifcsvoid ifcurrentbaselang
    ifcurrentbaselanguage ifcurrentlang ifcurrentlanguage ifdef ifdefcounter ifdefdimen ifdefempty
    ifdefequal ifdefinecolors ifdefined ifdeflength ifdefltxprotect ifdefmacro ifdefparam
    ifdefprefix ifdefprotected ifdefstrequal ifdefstring ifdefvoid ifdim ifdimcomp ifdimequal
    ifdimgreater ifdimless IfDocumentMetadataTF ifeof ifetex iffalse iffontchar
    IfFontSeriesContextTF IfFormatAtLeastTF ifglobalcolors ifhbox ifhint ifhmode IfHookEmptyTF
    IfHookExistsTF ifincsname ifinlist ifinlistcs ifinner ifltxcounter ifluahbtex ifluatex
    IfMarksEqualTF ifmaskcolors ifmmode ifmultirowdebug IfNoValueF IfNoValueT IfNoValueTF ifnum
    ifnumcomp ifnumequal ifnumgreater ifnumless ifnumodd ifodd IfPackageAtLeastTF IfPackageLoadedTF
    IfPackageLoadedWithOptionsTF ifpatchable ifpdf ifpdfabsdim ifpdfabsnum IfPDFManagementActiveTF
    ifpdfprimitive ifpdftex ifpgfallowupsidedownattime ifpgfarrowharpoon ifpgfarrowopen
    ifpgfarrowreversed ifpgfarrowswap ifpgfcloudanchorsuseellipse ifpgfcloudignoresaspect
    ifpgfcylinderusescustomfill ifpgfexternalreadmainaux ifpgfkeysaddeddefaultpath
    ifpgfkeysfiltercontinue ifpgfkeysfilteringisactive ifpgfkeyssuccess ifpgflatenodepositioning
    ifpgfmathcomparison ifpgfmathcontinueloop ifpgfmathfloat ifpgfmathfloatcomparison
    ifpgfmathfloatparsenumberpendingperiod ifpgfmathfloatroundhasperiod
    ifpgfmathfloatroundmayneedrenormalize ifpgfmathignoreunitscale ifpgfmathmathunitsdeclared
    ifpgfmathprintnumberskipzeroperiod ifpgfmathunitsdeclared ifpgfmatrix ifpgfpicture
    ifpgfrectanglesplitdrawsplits ifpgfrectanglesplithorizontal ifpgfrectanglesplitignoreemptyparts
    ifpgfrectanglesplitusecustomfill ifpgfrememberpicturepositiononpage
    ifpgfresetnontranslationattime ifpgfshadingmodelcmyk ifpgfshadingmodelgray ifpgfshadingmodelrgb
    ifpgfshapeborderusesincircle ifpgfslopedattime ifpgfsysanimationsupported
    ifpgfsyssoftpathmovetorelevant ifptex ifptexng ifrmnum ifstrempty ifstrequal IfTargetDateBefore
    iftexpadtex iftoggle IfTranslation iftrue iftutex ifundef ifuptex IfValueF IfValueT IfValueTF
    ifvbox ifvmode ifvoid ifvtex ifx ifxetex ignorespaces ignorespacesafterend IJ ij imaginary imat
    immediate include IncludeInRelease includeonly IndentBox indexname indexspace injlim
    inputencodingname InputIfFileExists inputlineno insert InsertMark insertpenalties
    interactionmode interdisplaylinepenalty interfootnotelinepenalty interlinepenalties
    interlinepenalty intertext inteval intextsep intop ip itdefault itemindent itemize itemsep
    itshape jobname joinrel jot k kern kerneltmpDoNotUse ketbra kill labelenumi labelenumii
    labelenumiii labelenumiv labelformat labelitemfont labelitemi labelitemii labelitemiii
    labelitemiv labelsep labelwidth language LARGE Large large lastbox LastDeclaredEncoding
    lasthline lastkern lastlinefit LastMark lastnodetype lastpenalty lastskip LaTeX lccode ldotp
    leaders left leftarrowfill lefteqn lefthyphenmin leftline leftmargin leftmargini leftmarginii
    leftmarginiii leftmarginiv leftmarginkern leftmarginv leftmarginvi leftmark leftskip
    legacyoldstylenums leqno let letcs letterspacefont lhook lightrulewidth limits line linepenalty
    lineskip lineskiplimit linespread linethickness linewidth LinkTargetOff LinkTargetOn list
    listadd listbreak listcsadd listcseadd listcsgadd listcsgremove listcsremove listcsxadd listeadd
    listfigurename listgadd listgremove listparindent listremove listtablename listxadd llap llshift
    llshiftnum llshiftset LoadClass LoadClassWithOptions LoadDictionary LoadDictionaryFor
    LoadDictionaryForDialect LoadFontDefinitionFile locale loggingall loggingoutput LogHook long
    loop looseness lower lpcode lrbox lshift lshiftnum lshiftset ltcmddate ltcmdhooksdate
    ltcmdhooksversion ltcmdversion ltfilehookdate ltfilehookversion lthooksdate lthooksversion
    ltmarksdate ltmarksversion ltmetadate ltmetaversion ltparadate ltparaversion ltshipoutdate
    ltshipoutversion mag magstep magstephalf makeglossary makeindex makelabel MakeLinkTarget
    MakeRobust mapstochar marginparpush marginparsep marginparwidth mark marks maskcolors
    maskcolorsfalse maskcolorstrue math mathaccent mathaccentV mathchar mathchardef mathchoice
    mathcode mathcolor mathcolordate mathcolorversion mathdisplay mathdollar mathellipsis mathfrak
    mathgroup mathhexbox mathinner mathit mathnormal mathop mathord mathpalette mathpunct mathsf
    mathsterling mathstrut mathsurround mathtt mathunderscore mathversion matrixel matrixelement
    maxdeadcycles maxdepth maxdimen mddefault mdet MDoddddot MDodddot MDoddots MDodotkern MDoiddots
    MDopostkern MDoprekern MDovdots meaning medmuskip medskipamount message middle midrule
    minalignsep minipage mintagsep mit mkern month morecmidrules moveleft moveright mskip mspace
    mudef muexpr mugdef multicolumn MultiIntegral multiply multiput multirow multirowdebugtrue
    multirowsetup multispan multline multlinegap multlinetaggap muskip muskipdef mutoglue
    NeedsTeXFormat negmedspace negthickspace negthinspace newbool newbox newcolumntype newcommand
    NewCommandCopy newcount newcounter NewDictTranslation newdimen NewDocumentCommand
    NewDocumentEnvironment newenvironment NewExpandableDocumentCommand newfam newfont newhelp
    NewHook newif newinsert newlabel newlanguage newlength newlinechar NewMarkClass newmarks
    NewMirroredHookPair NewModuleRelease newmuskip newpage newread NewReversedHook newrobustcmd
    newsavebox newskip newsymbol newtheorem newtie newtoggle newtoks NewTranslation
    NewTranslationFallback newwrite next NextLinkTarget noalign noboundary nobreakdash nobreakdashes
    nocorrlist noexpand nofiles noindent nointerlineskip nolimits nonfrenchspacing nonscript
    nonstopmode nonumber nopagecolor noprotrusion noPT norm normalbaselines normalbaselineskip
    normalcolor normallineskip normallineskiplimit normalmarginpar normalsfcodes normalshape notag
    notblank notbool nottoggle nulldelimiterspace nullfont number numberline numberwithin numdef
    numexpr numgdef numproduct oalign obeycr obeyedline obeyedspace oddsidemargin offinterlineskip
    ointop omit OmitIndent ooalign opbraces openin openout openup operatorfont
    operatornamewithlimits OptionNotUsed or order ordersymbol originalddddot originaldddot
    originalddots originalvdots outer output outputpenalty oval over overfullrule overwithdelims
    PackageError PackageInfo PackageNote PackageNoteNoLine PackageWarning PackageWarningNoLine
    pagecolor pagedepth pagediscards pagefilllstretch pagefillstretch pagefilstretch pagegoal
    pageshrink pagestretch pagetotal paperheight paperquality paperwidth paragraph paragraphmark
    parfillskip parindent parsep parshape parshapedimen parshapeindent parshapelength parskip part
    partname partokencontext partokenname partopsep PassOptionsToClass PassOptionsToPackage patchcmd
    patterns paulixmatrix pauliymatrix paulizmatrix pausing pb pderivative pdfadjustspacing pdfannot
    pdfcatalog pdfcolorstack pdfcolorstackinit pdfcompresslevel pdfcopyfont pdfcreationdate
    pdfdecimaldigits pdfdest pdfdestmargin pdfdraftmode pdfeachlinedepth pdfeachlineheight
    pdfelapsedtime pdfendlink pdfendthread pdfescapestring pdffalse pdffiledump pdffilemoddate
    pdffilesize pdffirstlineheight pdffontattr pdffontexpand pdffontname pdffontobjnum pdffontsize
    pdfform pdfgamma pdfgentounicode pdfglyphtounicode pdfhorigin pdfignoreddimen pdfimage
    pdfimageapplygamma pdfimagegamma pdfimagehicolor pdfimageresolution pdfincludechars
    pdfinclusioncopyfonts pdfinclusionerrorlevel pdfinfo pdfinsertht pdflastannot pdflastform
    pdflastlinedepth pdflastlink pdflastmatch pdflastobj pdflastxform pdflastximage
    pdflastximagecolordepth pdflastximagepages pdflastxpos pdflastypos pdflinkmargin pdfliteral
    pdfmajorversion pdfmapfile pdfmapline pdfmatch pdfmdfivesum pdfminorversion pdfnames
    pdfnoligatures pdfnormaldeviate pdfobj pdfobjcompresslevel pdfoptionpdfminorversion pdfoutline
    pdfoutput pdfpageattr pdfpagebox pdfpageheight pdfpageref pdfpageresources pdfpagesattr
    pdfpagewidth pdfpkmode pdfpkresolution pdfprimitive pdfprotrudechars pdfpxdimen pdfrandomseed
    pdfrefform pdfrefobj pdfrefxform pdfrefximage pdfresettimer pdfrestore pdfretval pdfsave
    pdfsavepos pdfsetmatrix pdfsetrandomseed pdfshellescape pdfstartlink pdfstartthread pdfstrcmp
    pdfsuppressptexinfo pdftexbanner pdftexrevision pdftexversion pdfthread pdfthreadmargin
    pdftracingfonts pdftrailer pdftrue pdfuniformdeviate pdfuniqueresname pdfvorigin pdfxform
    pdfxformname pdfximage pdfximagebbox penalty picture pmat pmb PopDefaultHookLabel poptabs
    postdisplaypenalty predisplaydirection predisplaypenalty predisplaysize preparecolor
    preparecolorset preto pretocmd pretolerance prevdepth prevgraf PreviousTotalPages primfrac
    PrintDictionaryFor ProcessedArgument ProcessKeyOptions ProcessList ProcessOptions projlim
    protect protected protecting providebool providecolor providecolors providecolorset
    providecommand ProvideDictionaryFor ProvideDictTranslation ProvideDocumentCommand
    ProvideDocumentEnvironment ProvideExpandableDocumentCommand ProvideHook ProvideMirroredHookPair
    ProvideReversedHook providerobustcmd ProvidesClass ProvidesClassRCS ProvidesExplClass
    ProvidesExplFile ProvidesExplPackage ProvidesFile ProvidesFileRCS ProvidesPackage
    ProvidesPackageRCS ProvideTextCommand ProvideTextCommandDefault providetoggle ProvideTranslation
    ProvideTranslationFallback PushDefaultHookLabel pushtabs put pv qall qand qas qassume qbezier
    qbeziermax qcc qelse qeven qfor qgiven qif qin qinteger qlet qodd qopname qor qotherwise qsince
    qthen qtyproduct quitvmode qunless quotation quote qusing r radical raise rangeGray rangeHSB
    rangeHsb rangeRGB rangetHsb RawIndent RawNoindent RawParEnd RawShipout rdivide read readline
    ReadonlyShipoutCounter real redefinetranslation redefinetranslationfallback Ref refname relax
    Relbar relbar relpenalty RemoveFromHook removelastskip renewcommand RenewCommandCopy
    RenewDictTranslation RenewDocumentCommand RenewDocumentEnvironment renewenvironment
    RenewExpandableDocumentCommand renewrobustcmd RenewTranslation RenewTranslationFallback repeat
    repeatpgfmathloop requestedLaTeXdate RequireAlephTeX RequireeTeX RequireHINT RequireLuaHBTeX
    RequireLuaTeX RequirePackage RequirePackageWithOptions RequirePDFTeX RequirepTeX RequirepTeXng
    RequireTexpadTeX RequireTUTeX RequireupTeX RequireVTeX RequireXeTeX resetcolorseries Residue
    restorebb restorecr ReverseBoolean reversemarginpar rhook right rightarrowfill righthyphenmin
    rightline rightmargin rightmarginkern rightmark rightskip rmdefault rmntonum rmsubstdefault
    rmultiply robustify Roman roman romannumeral root rootbox rpcode rrshift rshift savebox
    SaveTranslation SaveTranslationFor savinghyphcodes savingvdiscards sb sbox sc scantokens
    scdefault scriptfont scriptscriptfont scriptspace scrollmode scshape secdef section sectionmark
    selectcolormodel selectfont SendSettingsToPgf seriesdefault setbool setbox SetDefaultHookLabel
    SetKeys setkeys setlanguage SetMathAlphabet SetSymbolFont settodepth settoggle settoheight
    sfcode sfdefault sffamily sfsubstdefault shapedefault shipout ShipoutBox shortstack shoveleft
    shoveright show showbox showboxbreadth showboxdepth showcols ShowCommand
    ShowDocumentCommandArgSpec ShowDocumentEnvironmentArgSpec ShowFloat showgroups ShowHook
    showhyphens showifs showlists showoutput showoverfull showstream showthe showtokens
    SIUnitSymbolAngstrom SIUnitSymbolArcminute SIUnitSymbolArcsecond SIUnitSymbolCelsius
    SIUnitSymbolDegree SIUnitSymbolMicro SIUnitSymbolOhm skew skewchar skip skipdef skipeval sl
    sldefault sloppypar slshape smallint smallskipamount smdet smqty sp spacefactor spaceskip span
    special specialrule split SplitArgument splitbotmark splitbotmarks splitdiscards splitfirstmark
    splitfirstmarks SplitList splitmaxdepth splittopskip sqrtsign SS sscdefault sscshape
    startpgfidscope startpgfonlayer startpgftransparencygroup startpgfviewboxscope
    starttikzfadingfrompicture stockheight stockwidth stop stoppgfonlayer stoppgftransparencygroup
    stoppgfviewboxscope stopttikzfadingfrompicture stretch string strutbox subarray subequations
    subitem subparagraph subparagraphmark subsection subsectionmark substitutecolormodel subsubitem
    subsubsection subsubsectionmark suppressfloats swdefault swshape symAMSa symAMSb symbol
    symletters symoperators synctex t tabbing tabbingsep tabcolsep table tablename tableofcontents
    tabskip tabular tabularxcolumn tagcode tencirc tencircw tenln tenlnw testcolors TeX textfloatsep
    textfont textfraction textheight TextOrMath TextSymbolUnavailable textwidth TeXXeTstate thanks
    the thebibliography theenumi theenumii theenumiii theenumiv thefootnote theindex thempfn
    thempfootnote theparagraph theparentequation thepart thesubparagraph thesubsection
    thesubsubsection thetable thetag thetotalpages thicklines thickmuskip thinlines thinmuskip time
    tiny titlepage tmspace togglefalse toggletrue toks toksdef tolerance topfraction topmargin
    TopMark topmark topmarks toprule topsep topskip Trace tracingall tracingassigns tracingcolors
    tracingcommands tracingfonts tracinggroups tracingifs tracinglostchars tracingmacros
    tracingnesting tracingnone tracingonline tracingoutput tracingpages tracingparagraphs
    tracingpatches tracingrestores tracingscantokens tracingstacklevels tracingstats tracingtabularx
    trigbraces trigopt TrimSpaces trivlist ttdefault ttsubstdefault typein u uccode uchyph
    ulcdefault ulcshape UndeclareTextCommand undef underbar unexpanded unhbox unhcopy unitlength
    unkern unless unlessboolexpr unpenalty unvbox unvcopy upbracefill updefault usebox UseCos
    usecounter usefont UseHook UseLegacyTextSymbols UseName UseOneTimeHook usepackage
    usepgfkeyslibrary usepgflibrary usepgfmodule UseRawInputEncoding UseSin UseTan UseTextAccent
    UseTextSymbol usetikzlibrary v va vadjust valign value varbigtriangledown varbigtriangleup varE
    varinjlim varprojlim vbadness vbox vcenter Vec vector veqno verb verbatim VerbatimFootnotes
    verse vev vfilneg vfuzz vglue vline voffset vrule vsize vskip vsplit vtop vu wd whileboolexpr
    widering widetriangle widowpenalties widowpenalty wlog write xalignat xappto xdef xdefinecolor
    xglobal xifinlist xifinlistcs xleaders xLongleftarrow xlongleftarrow xLongleftrightarrow
    xlongleftrightarrow xLongrightarrow xlongrightarrow xmat xmatrix xpreto xspaceskip xxalignat
    year zeromatrix zmat`),
]);

export const isTaken = (name: string): boolean => taken.has(name) || /^(?:pgf|tikz)/.test(name);
